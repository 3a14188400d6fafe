import { QueryClientProvider } from '@tanstack/react-query';
import { act, render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { friendshipsOf } from '../../server/friends/friendships';
import { startPhone } from '../../test/phone';
import { http } from '../auth/http/http';
import { queryClient } from '../core/query/queryClient';
import { friendApi } from '../im/people/friendApi';
import { refreshFriends } from '../im/people/friendSync';
import { friendDAO } from '../storage';
import { lookUpContact } from './phone/phoneContacts';
import { submitReport } from './report/submitReport';

const mockShowAlert = jest.fn();
jest.mock('../platform/dialogs/alert', () => ({
  showAlert: (...alert: unknown[]) => mockShowAlert(...alert),
}));
jest.mock('../platform/system/activity', () => require('../../test/doubles/activity'));
jest.mock('../platform/network/reachability', () => ({ reachability: { subscribe: () => {} } }));
jest.mock('../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));
jest.mock('../media/pick/pick', () => ({}));
const mockNavigation = { goBack() {}, getState: jest.fn(), navigate: jest.fn() };
jest.mock('@react-navigation/native', () => ({
  useNavigation: () => mockNavigation,
  useFocusEffect() {},
}));

let phone: Awaited<ReturnType<typeof startPhone>>;
beforeAll(async () => {
  for (const level of ['debug', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockImplementation();
  phone = await startPhone();
  await refreshFriends();
});
afterAll(() => phone.stop());
afterEach(() => phone.service.faults.clear());

const idOf = (number: string) => phone.service.context.accounts.byPhone(number)?.id ?? '';

test("a customer's tenant is stored with all its digits", async () => {
  const [customer, tenantId] = [idOf('13800000007'), '1798285450763000001'];
  friendshipsOf(phone.service.context).befriend(phone.own, customer, {
    customerStatus: 2,
    tenantId,
  });
  await refreshFriends();
  expect(await friendDAO.getFriendByFriendId(phone.own, customer)).toMatchObject({
    tenant_id: tenantId,
  });
});

test('the newest friend request comes first, however the server orders them', async () => {
  jest.spyOn(http, 'post').mockResolvedValueOnce({ data: [{ id: 9 }, { id: '30' }, { id: 2 }] });
  const { data } = await friendApi.getFriendApplyPage();
  expect(data.map(({ id }) => id)).toEqual(['30', '9', '2']);
});

test.each([
  ['leads back to the chat with them', true, () => ({ sessionId: phone.friend })],
  ['opens above the group they were found in', false, () => ({ sessionId: '17', isGroup: true })],
])('发消息 on a profile %s', async (_, pop, params) => {
  const { UserProfileScreen } = await import('./UserProfileScreen');
  mockNavigation.getState.mockReturnValue({ routes: [{ name: 'ChatRoom', params: params() }] });
  await render(
    <QueryClientProvider client={queryClient}>
      <UserProfileScreen userId={phone.friend} />
    </QueryClientProvider>,
  );
  await userEvent.press(screen.getByRole('button', { name: '发消息' }));
  const room = expect.objectContaining({ sessionId: phone.friend });
  expect(mockNavigation.navigate).toHaveBeenLastCalledWith('ChatRoom', room, { pop });
});

test('a number of the address book is found however it is written', async () => {
  const lookUp = (number: string) => lookUpContact({ name: '小陈', phone: number });
  expect(await lookUp('+86 138-0000-0005')).toEqual({ userId: idOf('13800000005'), name: '陈静' });
  expect(await lookUp('\u202d(138) 0000 0002\u202c')).toBe('对方已是你的好友');
  expect(await lookUp('010-1234')).toBe('该用户未注册');
  for (let search = 0; search < 300; search += 1)
    await friendApi.searchFriend('13800000005').catch(() => {});
  expect(await lookUp('13800000005')).toBe('今天查找的次数过多，请明天再试');
  phone.service.faults.onRequest(() => ({ status: 503, body: '' }));
  expect(await lookUp('13800000005')).toBe('网络异常，请稍后重试');
});

test('a report names a long id with all its digits, and needs somebody to be about', async () => {
  const report = { type: 0, source: 1, reasonType: 3, note: ' ', evidence: [] };
  await submitReport({ ...report, userId: phone.friend });
  await expect(submitReport({ ...report, userId: 'bot_file' })).rejects.toThrow('投诉对象无效');
  const kept = phone.service.context.database.prepare('SELECT report FROM abuse_reports').all();
  expect(kept.map(row => JSON.parse(String(row.report)))).toEqual([
    { type: 0, source: 1, reasonType: 3, relateId: phone.friend, images: [] },
  ]);
});

test('a recommendation that failed halfway is repeated only for those who have not got it', async () => {
  const { context } = phone.service;
  const [wang, liu] = [idOf('13800000003'), idOf('13800000004')];
  const { RecommendToFriendScreen } = await import('./recommend/RecommendToFriendScreen');
  await render(<RecommendToFriendScreen username={liu} nickname="刘洋" avatar="" />);
  expect(screen.queryByRole('checkbox', { name: '刘洋' })).toBeNull();
  for (const name of ['李娜', '王芳'])
    await userEvent.press(screen.getByRole('checkbox', { name }));

  friendshipsOf(context).setBlocked(wang, phone.own, true);
  await userEvent.press(screen.getByRole('button', { name: '发送' }));
  await waitFor(() => expect(mockShowAlert).toHaveBeenCalledWith('发送失败', '消息已被对方拒收'));
  expect(screen.getByRole('checkbox', { checked: true })).toHaveAccessibleName('王芳');

  friendshipsOf(context).setBlocked(wang, phone.own, false);
  await userEvent.press(await screen.findByRole('button', { name: '发送' }));
  await waitFor(() => expect(mockShowAlert).toHaveBeenCalledWith('已发送', '已推荐给 1 个会话'));
  const cards = context.database
    .prepare('SELECT ext FROM im_message WHERE content = ?')
    .all('刘洋');
  const ext = JSON.stringify({
    customType: 11,
    username: liu,
    nickname: '刘洋',
    fromUserId: phone.own,
  });
  expect(cards).toEqual([{ ext }, { ext }]);
});

test('a recommendation without a connection says that it waits, and goes out when that is back', async () => {
  const manager = (await import('../im/connection/coordinator')).getGlobalTCPManager();
  const { RecommendToFriendScreen } = await import('./recommend/RecommendToFriendScreen');
  await render(<RecommendToFriendScreen username={phone.friend} nickname="李娜" avatar="" />);
  await userEvent.press(screen.getByRole('checkbox', { name: '刘洋' }));
  mockShowAlert.mockClear();

  await act(() => manager.disconnect());
  await userEvent.press(screen.getByRole('button', { name: '发送' }));
  expect(screen.getByText('网络恢复后继续发送')).toBeOnTheScreen();

  await act(() => manager.forceReconnect());
  await waitFor(() => expect(mockShowAlert).toHaveBeenCalledWith('已发送', '已推荐给 1 个会话'));
});
