import { useAuthStore } from '../../auth/authStore';
import { atCompany } from '../../auth/workspace/currentWorkspace';
import * as workspaces from '../../auth/workspace/workspace';
import { setNavigationRef } from '../../core/navigation/navigation';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import { readMember } from '../../im/organizations/records';
import { showAlert } from '../../platform/dialogs/alert';
import { openTile } from './openTile';
import { TILES } from './tiles';

jest.mock('../../platform/dialogs/alert');

const navigate = jest.fn();
let route: { key: string; name: string };

beforeEach(() => {
  jest.clearAllMocks();
  route = { key: 'tab', name: 'Workbench' };
  setNavigationRef({
    isReady: () => true,
    getCurrentRoute: () => route,
    getRootState: () => undefined,
    navigate,
  });
});

test.each([
  [null, [], '暂无关联企业，无法查看客户管理'],
  ['1001', [{ userId: 7, resigned: '1' }], '您已离职，无法查看客户管理'],
  ['1001', null, '成员状态查询失败，暂无法进入客户管理'],
  ['1001', [{ userId: 8, resigned: 1 }], undefined],
])('客户管理 in tenant %s with the members %j says %s', async (tenantId, members, refusal) => {
  useAuthStore.setState({ user: { id: '7' }, workspace: atCompany({ tenantId }) });
  jest
    .spyOn(enterpriseApi, 'getMembers')
    .mockImplementation(async () => members?.map(readMember) ?? Promise.reject(new Error('gone')));

  await openTile({ title: '', icon: 'contacts', gradient: ['', ''], route: 'CustomerManagement' });

  expect(jest.mocked(showAlert).mock.calls[0]?.[1]).toBe(refusal);
  expect(navigate).toHaveBeenCalledTimes(refusal ? 0 : 1);
});

test.each(['审批', '客户管理'])(
  '%s doesn’t open above a chat that was opened meanwhile',
  async title => {
    const workspace = atCompany({ saasToken: 'token', tenantId: '1001' });
    useAuthStore.setState({ user: { id: '7' }, workspace });
    const openChat = async () => {
      route = { key: 'chat', name: 'ChatRoom' };
      return true;
    };
    jest.spyOn(workspaces, 'renewSaaSToken').mockImplementation(openChat);
    jest.spyOn(enterpriseApi, 'getMembers').mockImplementation(() => openChat().then(() => []));

    for (const tile of TILES.enterprise.filter(tile => tile.title === title)) await openTile(tile);
    expect(navigate).not.toHaveBeenCalled();
  },
);
