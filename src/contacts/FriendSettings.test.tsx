import { render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { startPhone } from '../../test/phone';
import { useFriendStore } from '../im/people/friendStore';
import { refreshFriends } from '../im/people/friendSync';
import { friendDAO } from '../storage';

const mockShowAlert = jest.fn();
jest.mock('../platform/dialogs/alert', () => ({
  showAlert: (...alert: unknown[]) => mockShowAlert(...alert),
}));
jest.mock('../platform/system/activity', () => require('../../test/doubles/activity'));
jest.mock('../platform/network/reachability', () => ({ reachability: { subscribe: () => {} } }));
jest.mock('../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));

let FriendSettings: typeof import('./FriendSettings').FriendSettings;
let phone: Awaited<ReturnType<typeof startPhone>>;

function Settings() {
  const friend = useFriendStore(({ friends }) =>
    friends.find(({ userId }) => userId === phone.friend),
  );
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

test('a switch goes back when the server can not be asked', async () => {
  phone.service.faults.onRequest(({ path }) =>
    path.endsWith('/editFriendStarTag') ? { status: 503, body: '' } : undefined,
  );
  await userEvent.press(screen.getByRole('switch', { name: '设为星标朋友', checked: true }));
  await waitFor(() => expect(mockShowAlert).toHaveBeenCalledWith('提示', '设置星标失败'));
  await screen.findByRole('switch', { name: '设为星标朋友', checked: true });
});
