import { setNavigationRef } from '../../../core/navigation/navigation';
import type { GroupMember } from '../../../im/groups/groupStore';
import { loadGroupMembers } from '../../../im/groups/groupSync';
import type { Room } from '../../roomContext';
import { offerCall } from './call';

jest.mock('../../../im/groups/groupSync');

test.each([
  ['is called when its members are known', 'room', 1],
  ['is left in peace when the user has gone meanwhile', 'elsewhere', 0],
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
  offerCall({ peer: { id: 'team', isGroup: true }, title: '项目组' } as Room);
  await new Promise(resolve => setTimeout(resolve));
  expect(navigate).toHaveBeenCalledTimes(calls);
});
