import { setNavigationRef } from '../../../core/navigation/navigation';
import { type GroupMember, useGroupStore } from '../../../im/groups/groupStore';
import { loadGroupMembers } from '../../../im/groups/groupSync';
import type { Room } from '../../roomContext';
import { offerCall } from './call';

jest.mock('../../../im/groups/groupSync');

test.each([
  ['is called by its name, not by the tag that only the user knows', 'room', ['项目组']],
  ['is left in peace when the user has gone meanwhile', 'elsewhere', []],
])('a group %s', async (_, nextRoute, calls) => {
  let key = 'room';
  const navigate = jest.fn();
  setNavigationRef({
    isReady: () => true,
    getCurrentRoute: () => ({ key, name: '' }),
    getRootState: () => undefined,
    navigate,
  });
  jest.mocked(loadGroupMembers).mockImplementation(async () => {
    key = nextRoute;
    return [{ userId: 'li' }] as GroupMember[];
  });
  useGroupStore.getState().setGroups([{ id: 'team', groupName: '项目组', owner: 'li' }]);
  offerCall({ peer: { id: 'team', isGroup: true }, title: '难缠的客户' } as Room);
  await new Promise(resolve => setTimeout(resolve));
  expect(navigate.mock.calls.map(([, call]) => call.remoteUserName)).toEqual(calls);
});
