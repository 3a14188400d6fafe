import { useAuthStore } from '../../auth/authStore';
import { atCompany } from '../../auth/workspace/currentWorkspace';
import { openRoute } from '../../core/navigation/navigation';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import { readMember } from '../../im/organizations/records';
import { showAlert } from '../../platform/dialogs/alert';
import { openTile } from './openTile';

jest.mock('../../platform/dialogs/alert');
jest.mock('../../core/navigation/navigation');

test.each([
  [null, [], '暂无关联企业，无法查看客户管理'],
  ['1001', [{ userId: 7, resigned: '1' }], '您已离职，无法查看客户管理'],
  ['1001', null, '成员状态查询失败，暂无法进入客户管理'],
  ['1001', [{ userId: 8, resigned: 1 }], undefined],
])('客户管理 in tenant %s with the members %j says %s', async (tenantId, members, refusal) => {
  jest.clearAllMocks();
  useAuthStore.setState({ user: { id: '7' }, workspace: atCompany({ tenantId }) });
  jest
    .spyOn(enterpriseApi, 'getMembers')
    .mockImplementation(async () => members?.map(readMember) ?? Promise.reject(new Error('gone')));

  await openTile({ title: '', icon: 'contacts', gradient: ['', ''], route: 'CustomerManagement' });

  expect(jest.mocked(showAlert).mock.calls[0]?.[1]).toBe(refusal);
  expect(openRoute).toHaveBeenCalledTimes(refusal ? 0 : 1);
});
