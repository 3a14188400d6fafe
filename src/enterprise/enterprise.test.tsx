import { InfiniteQueryObserver, QueryClientProvider } from '@tanstack/react-query';
import { act, render, screen, userEvent, waitFor } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { companiesOf } from '../../server/accounts/companies';
import { type Service, startService } from '../../server/service';
import { signIn } from '../../test/phone';
import { useAuthStore } from '../auth/authStore';
import { normalizeSession } from '../auth/signInReply';
import { fetchSaaSTokenByTenant, switchToPersonal } from '../auth/workspace/workspace';
import { explain } from '../core/errors';
import { queryClient } from '../core/query/queryClient';
import { enterpriseApi } from '../im/organizations/enterpriseApi';
import { readMember } from '../im/organizations/records';
import { showAlert } from '../platform/dialogs/alert';
import { handOver } from '../platform/sharing/handOver';
import { files } from '../platform/storage/files';
import { environment } from '../platform/system/environment';
import { CustomerManagementScreen } from './customers/CustomerManagementScreen';
import { exportCustomers } from './customers/customers';
import { MemberResignScreen } from './customers/MemberResignScreen';
import { changeMember, editMembers, setHead } from './directory/changes';
import { AddMemberModal } from './directory/dialogs/AddMemberModal';
import { EditMemberModal } from './directory/dialogs/nameDialogs';
import { EnterpriseContactsScreen } from './directory/EnterpriseContactsScreen';
import { enterpriseOrg, enterTenant } from './enterpriseOrg';
import { ManageEnterpriseScreen } from './hub/ManageEnterpriseScreen';
import { chooseOrganization, selectOrganization } from './hub/selectOrganization';
import { EnterpriseMessageSettingsScreen } from './policies/EnterpriseMessageSettingsScreen';
import { deleteWord, wordsQuery } from './policies/sensitiveWords';
import { departmentsQuery, membersQuery } from './queries';
import { EnterpriseAppManagementScreen } from './settings/EnterpriseAppManagementScreen';

const mockNavigate = jest.fn();
/** Shows the screen again, and leaves it. */
let mockVisit = () => () => {};
jest.mock('@react-navigation/native', () => ({
  useNavigation: () => ({ navigate: mockNavigate }),
  useFocusEffect(effect: typeof mockVisit) {
    mockVisit = effect;
  },
}));
jest.mock('../platform/dialogs/alert', () => ({ showAlert: jest.fn() }));

/** 张伟 owns it, and is a plain member of 1002. */
const OWN = '1001';
const INSETS = { top: 0, right: 0, bottom: 0, left: 0 };
let service: Service;

const show = (element: ReactElement) =>
  render(
    <QueryClientProvider client={queryClient}>
      <SafeAreaInsetsContext value={INSETS}>{element}</SafeAreaInsetsContext>
    </QueryClientProvider>,
  );
const press = async (name: string, role: 'button' | 'radio' | 'switch' = 'button') =>
  userEvent.press(await screen.findByRole(role, { name }));
const refuse = (ending: string) =>
  service.faults.onRequest(({ path }) =>
    path.endsWith(ending) ? { status: 200, body: { code: '000500', message: '不行' } } : undefined,
  );

beforeAll(async () => {
  for (const level of ['debug', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockImplementation();
  service = await startService({ seed: 'people and conversations' });
  Object.assign(environment, service.settings);
});
afterAll(() => service.stop());

beforeEach(async () => {
  const id = service.context.accounts.byPhone('13800000001')?.id ?? '';
  const session = normalizeSession(await signIn('13800000001'), Date.now());
  useAuthStore.getState().setSession({ id, username: id }, session);
  await fetchSaaSTokenByTenant(OWN);
  jest.clearAllMocks();
});
afterEach(() => {
  service.faults.clear();
  queryClient.clear();
});

test.each([
  [['2', '1001'], '1001'],
  [['9', '2'], '2'],
  [['9'], '9'],
  [['8', '9'], undefined],
])('of the organisations %j the hub takes %s', (ids, chosen) => {
  const candidates = ids.map(organizationId => ({ organizationId }));
  const session = { tenantId: '1001', companyId: '2' };
  expect(chooseOrganization(candidates, session)?.organizationId).toBe(chosen);
});

test('a reply that comes after signing out selects nothing', async () => {
  jest.spyOn(enterpriseApi, 'getMyOrganizationPage').mockImplementationOnce(async () => {
    useAuthStore.getState().clearSession();
    return { data: [{ organizationId: OWN, organizationName: '', name: '' }], total: 1 };
  });
  await selectOrganization();
  expect(enterpriseOrg.orgId).toBeNull();
});

test('whoever signs out while a company is being entered reads nothing of it', async () => {
  const entering = enterTenant('1002');
  useAuthStore.getState().clearSession();
  await entering;
  expect(showAlert).not.toHaveBeenCalled();
});

test('whoever comes back to the hub from choosing a company can administer it', async () => {
  await switchToPersonal();
  await show(<ManageEnterpriseScreen />);
  await screen.findByText('请先选择企业');
  await fetchSaaSTokenByTenant(OWN);
  await act(() => mockVisit()());
  await screen.findByText('成员与部门管理');
});

test('a policy that could not be read can’t be saved; a read one goes back whole, as colleagues have it', async () => {
  const stored = {
    recallTimeoutMinutes: 10,
    maxFileSizeMb: 1024,
    autoForwardEnabled: true,
    allowedFileTypes: ['pdf'],
  };
  await enterpriseApi.updateMessageSettings(OWN, stored);
  refuse('getMessageSettings');
  await show(<EnterpriseMessageSettingsScreen organizationId={OWN} />);
  await screen.findByText('加载失败');
  expect(screen.queryByText('保存')).toBeNull();

  service.faults.clear();
  await press('重试');
  await screen.findByText('1024MB');
  await press('撤回时限');
  await press('不允许撤回', 'radio');
  await enterpriseApi.updateMessageSettings(OWN, { ...stored, maxFileSizeMb: 500 });
  await press('保存');
  await waitFor(() => expect(showAlert).toHaveBeenCalledWith('提示', '保存成功'));
  expect(await enterpriseApi.getMessageSettings(OWN)).toEqual({
    ...stored,
    maxFileSizeMb: 500,
    recallTimeoutMinutes: -1,
  });

  await enterpriseApi.updateMessageSettings(OWN, stored);
  await press('自动转发开关', 'switch');
  await press('保存');
  await waitFor(async () =>
    expect(await enterpriseApi.getMessageSettings(OWN)).toEqual({
      ...stored,
      autoForwardEnabled: false,
    }),
  );
});

test('whoever deletes a word far down still has the pages above it', async () => {
  for (let n = 1; n <= 22; n += 1) await enterpriseApi.addSensitiveWord(OWN, `词${n}`, 'LOG');
  const list = new InfiniteQueryObserver(queryClient, wordsQuery(OWN));
  const close = list.subscribe(() => {});
  const listed = () => list.getCurrentResult().data?.pages.flatMap(({ data }) => data) ?? [];
  await list.refetch();
  await list.fetchNextPage();
  const [gone, ...others] = listed().reverse();

  await deleteWord(OWN, gone?.id ?? '');
  expect(listed().reverse()).toEqual(others);
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  expect(listed().reverse()).toEqual(others);
  close();
});

test('only the application whose change was refused is switched back', async () => {
  await show(<EnterpriseAppManagementScreen organizationId={OWN} />);
  await press('审批 开关', 'switch');
  await waitFor(async () =>
    expect((await enterpriseApi.getTenantApps(OWN))[0]?.enabled).toBe(false),
  );
  refuse('updateStatus');
  await press('日程 开关', 'switch');
  await waitFor(() => expect(showAlert).toHaveBeenCalled());
  await screen.findByRole('switch', { name: '日程 开关', checked: true });
  expect(screen.getByRole('switch', { name: '审批 开关' })).not.toBeChecked();
});

test('after a switch the applications are those of the new company', async () => {
  const [approvals] = await enterpriseApi.getTenantApps(OWN);
  await enterpriseApi.updateAppStatus(OWN, approvals?.id ?? '', false);
  await selectOrganization();
  await show(<EnterpriseAppManagementScreen />);
  await screen.findByRole('switch', { name: '审批 开关', checked: false });
  await act(() => fetchSaaSTokenByTenant('1002'));
  await screen.findByRole('switch', { name: '审批 开关', checked: true });
});

test('after a switch a resignation does not go by the name of the former company', async () => {
  await show(<MemberResignScreen orgId={OWN} orgName="澄语科技" />);
  screen.getByText('澄语科技 · 离职处理');
  await act(() => fetchSaaSTokenByTenant('1002'));
  screen.getByText('离职处理');
});

test('of thousands who could take over, only those in sight are drawn and their pictures fetched', async () => {
  const everybody = Array.from({ length: 1_000 }, (_, index) =>
    readMember({ id: index + 1, userId: `u${index}`, name: `同事${index}` }),
  );
  jest.spyOn(enterpriseApi, 'getMembers').mockResolvedValueOnce(everybody);
  await show(<MemberResignScreen />);
  await press('同事0');
  expect(screen.getAllByRole('button', { name: /^转移给/ }).length).toBeLessThan(50);
});

test('a colleague who has joined since shows at the next opening', async () => {
  const { unmount } = await show(<EnterpriseContactsScreen organizationId={OWN} />);
  await screen.findByRole('button', { name: '成员 李娜' });
  await unmount();
  const newcomer = service.context.accounts.create({ phone: '13999990001', nickname: '新同事' });
  companiesOf(service.context).join(Number(OWN), newcomer);
  await show(<EnterpriseContactsScreen organizationId={OWN} />);
  screen.getByRole('button', { name: '成员 李娜' });
  await screen.findByRole('button', { name: '成员 新同事' });
});

test('whoever is told that a department exists already sees it, though a colleague has just made it', async () => {
  await show(<EnterpriseContactsScreen organizationId={OWN} />);
  await press('添加部门');
  await userEvent.type(screen.getByPlaceholderText('请输入部门名称'), '法务部');
  await enterpriseApi.editDepartment({ name: '法务部', organizationId: OWN });
  await press('确定');
  await waitFor(() => expect(showAlert).toHaveBeenCalledWith('创建失败', '已有同名的部门'));
  await screen.findByRole('button', { name: '部门 法务部', hidden: true });
});

test('a resignation opens only once the session is in the organisation that is shown', async () => {
  await fetchSaaSTokenByTenant('1002');
  await show(<EnterpriseContactsScreen organizationId={OWN} organizationName="澄语" />);
  refuse('/auth/refresh');
  await press('离职处理');
  await waitFor(() =>
    expect(showAlert).toHaveBeenCalledWith('提示', expect.stringMatching('凭证失败')),
  );
  expect(mockNavigate).not.toHaveBeenCalled();

  service.faults.clear();
  await press('离职处理');
  await waitFor(() => expect(mockNavigate).toHaveBeenCalled());
  expect(useAuthStore.getState().workspace.tenantId).toBe(OWN);
});

test('a failed look at the membership is not called a resignation', async () => {
  refuse('getOrganizationMemberList');
  await show(<CustomerManagementScreen />);
  await screen.findByText('成员状态查询失败');
  expect(screen.queryByText('导出')).toBeNull();
  service.faults.clear();
  await press('重试');
  await screen.findByText(/彭飞/);
});

test.each([
  ['仅企业管理员', undefined],
  ['HTTP 403', { status: 403, body: {} }],
])('a refused export says %s, and is neither shared nor kept', async (reason, reply) => {
  service.faults.onRequest(({ path }) => (path.endsWith('/export') ? reply : undefined));
  const share = jest.spyOn(handOver, 'share');
  const refused = await exportCustomers({ tenantId: '1002' }).catch(error => error);
  expect(explain(refused, '请检查网络后重试')).toMatch(reason);
  expect(share).not.toHaveBeenCalled();
  expect((await files.list(files.documentDirectory)).join()).not.toMatch('customer_list');
});

test('customers that come after signing out are neither shared nor kept', async () => {
  service.faults.onRequest(({ path }) => {
    if (path.endsWith('/export')) useAuthStore.getState().clearSession();
    return undefined;
  });
  const share = jest.spyOn(handOver, 'share').mockResolvedValue();
  await exportCustomers({ tenantId: OWN });
  expect(share).not.toHaveBeenCalled();
  expect((await files.list(files.documentDirectory)).join()).not.toMatch('customer_list');
});

test('in a batch one refusal stops no other, and what is blank stays', async () => {
  const members = (await queryClient.fetchQuery(membersQuery(OWN))).slice(1, 4);
  const sent = members.map((member, index) => (index === 0 ? { ...member, id: '404' } : member));
  const phone = '02112345678';
  expect(await editMembers(OWN, sent, { name: '', phone })).toEqual({ succeeded: 2, failed: 1 });
  // The list says so before it has been read again.
  const listed = queryClient.getQueryData(membersQuery(OWN).queryKey)?.slice(2, 4);
  expect(listed).toEqual(members.slice(1).map(member => ({ ...member, phone })));
  expect((await enterpriseApi.getMembers(OWN)).slice(2, 4)).toEqual(
    members.slice(1).map(member => ({ ...member, phone })),
  );
});

test('what a colleague has changed since a list was read stays', async () => {
  const [member] = (await queryClient.fetchQuery(membersQuery(OWN))).slice(5);
  const [old, next] = await queryClient.fetchQuery(departmentsQuery(OWN));
  if (!member || !old || !next) throw new Error('not seeded');
  const colleague = { ...member, name: '新名字' };
  await enterpriseApi.editMember(colleague);
  await changeMember(member, { departmentId: next.id });
  const listed = queryClient.getQueryData(membersQuery(OWN).queryKey)?.[5];
  expect(listed?.departmentId).toBe(next.id);
  await editMembers(OWN, [member], { phone: '02112345678' });
  expect(await enterpriseApi.getMemberDetail(member.id)).toEqual({
    ...colleague,
    departmentId: next.id,
    phone: '02112345678',
  });

  await enterpriseApi.editDepartment({ ...old, organizationId: OWN, name: '新部门' });
  await setHead(OWN, old, member.userId);
  const { name, userId } = await enterpriseApi.getDepartmentDetail(old.id);
  expect({ name, userId }).toEqual({ name: '新部门', userId: member.userId });
  const [shown] = queryClient.getQueryData(departmentsQuery(OWN).queryKey) ?? [];
  expect(shown?.userNickname).toBe(member.userNickname);
});

test('a newcomer found by their number is added to a department, and removed', async () => {
  const newcomer = service.context.accounts.create({ phone: '13999990000', nickname: '新人' });
  const id = companiesOf(service.context).join(Number(OWN), newcomer).userId;
  const [department] = await enterpriseApi.getDepartments(OWN);
  const dialog = { visible: true, onClose: jest.fn() };
  await show(
    <AddMemberModal {...dialog} organizationId={OWN} departmentId={department?.id ?? ''} />,
  );
  await userEvent.type(screen.getByLabelText('搜索用户'), '13999990000', { submitEditing: true });
  await press('新人');
  await press('确定');
  await waitFor(() => expect(dialog.onClose).toHaveBeenCalledTimes(1));
  const [member] = (await enterpriseApi.getMembers(OWN)).filter(({ userId }) => userId === id);
  if (!member) throw new Error('not added');
  expect(member.departmentId).toBe(department?.id);
  await screen.unmount();

  jest.mocked(showAlert).mockImplementationOnce((_, __, buttons) => buttons?.[1]?.onPress?.());
  await show(<EditMemberModal {...dialog} member={member} />);
  await press('删除此成员');
  await waitFor(() => expect(companiesOf(service.context).member(OWN, id)).toBeUndefined());
});
