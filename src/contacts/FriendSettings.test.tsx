import { fireEvent, render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { CustomerStatus, friendshipsOf } from '../../server/friends/friendships';
import { startPhone } from '../../test/phone';
import { findContact, useFriendStore } from '../im/people/friendStore';
import { refreshFriends } from '../im/people/friendSync';
import { friendDAO, sessionDAO } from '../storage';

const mockShowAlert = jest.fn();
jest.mock('../platform/dialogs/alert', () => ({
  showAlert: (...alert: unknown[]) => mockShowAlert(...alert),
}));
jest.mock('../platform/system/activity', () => require('../../test/doubles/activity'));
jest.mock('../platform/network/reachability', () => ({ reachability: { subscribe: () => {} } }));
jest.mock('../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));

let FriendSettings: typeof import('./FriendSettings').FriendSettings;
let phone: Awaited<ReturnType<typeof startPhone>>;

function Settings({ userId = phone.friend }) {
  const friend = useFriendStore(state => findContact(state, userId));
  return friend && <FriendSettings friend={friend} onUnfriended={() => {}} />;
}

beforeAll(async () => {
  for (const level of ['debug', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation();
  }
  phone = await startPhone();
  ({ FriendSettings } = await import('./FriendSettings'));
  await refreshFriends();
});
afterAll(() => phone.stop());

beforeEach(async () => {
  await render(<Settings />);
});

test('what the user decides about a friend is kept, here and by the server', async () => {
  const user = userEvent.setup();
  for (const name of ['设为星标朋友', '置顶聊天', '加入黑名单']) {
    await user.press(await screen.findByRole('switch', { name, checked: false }));
    await screen.findByRole('switch', { name, checked: true });
  }
  await user.press(screen.getByRole('button', { name: '设置备注、标签、描述' }));
  await user.clear(screen.getByPlaceholderText('请输入备注'));
  await user.type(screen.getByPlaceholderText('请输入备注'), '设计师');
  await user.press(screen.getByRole('button', { name: '确定' }));
  await screen.findByText('设计师');

  const kept = { remark: '设计师', star_mark: 1, status: 0 };
  await waitFor(async () =>
    expect(await friendDAO.getFriendByFriendId(phone.own, phone.friend)).toMatchObject(kept),
  );
  await friendDAO.deleteAll();
  await refreshFriends();
  expect(await friendDAO.getFriendByFriendId(phone.own, phone.friend)).toMatchObject(kept);
});

test('a customer is renamed, blocked and deleted, and is in no list of friends', async () => {
  const { context } = phone.service;
  const friendships = friendshipsOf(context);
  const customer = context.accounts.byPhone('13800000007')?.id ?? '';
  const application = { customerStatus: CustomerStatus.customerOnly, tenantId: '1001' };
  friendships.befriend(phone.own, customer, application);
  await refreshFriends();
  expect(useFriendStore.getState().friends).not.toContainEqual(
    expect.objectContaining({ userId: customer }),
  );

  const user = userEvent.setup();
  await screen.rerender(<Settings userId={customer} />);
  await user.press(screen.getByRole('button', { name: '设置备注、标签、描述' }));
  await user.clear(await screen.findByPlaceholderText('请输入备注'));
  await user.type(screen.getByPlaceholderText('请输入备注'), '大客户');
  await user.press(screen.getByRole('button', { name: '确定' }));
  await screen.findByText('大客户');
  await user.press(screen.getByRole('switch', { name: '加入黑名单', checked: false }));
  await screen.findByRole('switch', { name: '加入黑名单', checked: true });
  expect(friendships.refusalToWrite(customer, phone.own)).toBe('消息已被对方拒收');

  mockShowAlert.mockImplementationOnce((_title, _text, buttons) => buttons.at(-1).onPress());
  await user.press(screen.getByRole('button', { name: '删除客户' }));
  await waitFor(() => expect(friendships.areFriends(phone.own, customer)).toBe(false));
  // Blocked they stay, and can't come back by the customer code.
  expect(friendships.hasBlocked(phone.own, customer)).toBe(true);
});

test('a switch that is pressed before the conversation has been read takes effect', async () => {
  jest.spyOn(sessionDAO, 'getSessionByFriendId').mockReturnValueOnce(new Promise(() => {}));
  await screen.rerender(<Settings key="anew" />);
  await fireEvent.press(screen.getByRole('switch', { name: '消息免打扰', checked: false }));
  await screen.findByRole('switch', { name: '消息免打扰', checked: true });
});

test('a switch goes back when the server can not be asked', async () => {
  phone.service.faults.onRequest(({ path }) =>
    path.endsWith('/editFriendStarTag') ? { status: 503, body: '' } : undefined,
  );
  await userEvent.press(screen.getByRole('switch', { name: '设为星标朋友', checked: true }));
  await waitFor(() => expect(mockShowAlert).toHaveBeenCalledWith('提示', '设置星标失败'));
  await screen.findByRole('switch', { name: '设为星标朋友', checked: true });
});
