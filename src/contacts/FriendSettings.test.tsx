import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { type Service, startService } from '../../server/service';
import { queryClient } from '../core/queryClient';
import { useFriendStore } from '../im/friendStore';
import { refreshFriends } from '../im/friendSync';
import { environment } from '../platform/environment';
import { authApi } from '../session/authApi';
import { completeAuthentication } from '../session/completeAuthentication';
import { clearLocalAuth } from '../session/signOut';
import { friendDAO, sqliteService } from '../storage';

const mockShowAlert = jest.fn();
jest.mock('../platform/alert', () => ({
  showAlert: (...alert: unknown[]) => mockShowAlert(...alert),
}));
jest.mock('../platform/activity', () => ({
  appActivity: { current: () => 'active', subscribe: () => {} },
}));
jest.mock('../platform/reachability', () => ({ reachability: { subscribe: () => {} } }));
jest.mock('../im/notificationSounds', () => ({ playSound: jest.fn() }));

let FriendSettings: typeof import('./FriendSettings').FriendSettings;
let service: Service;
let own: string;
let userId: string;

function Settings() {
  const friend = useFriendStore(({ friends }) => friends.find(held => held.userId === userId));
  return friend && <FriendSettings friend={friend} onUnfriended={() => {}} />;
}

beforeAll(async () => {
  for (const level of ['debug', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation();
  }
  service = await startService({ seed: 'people and conversations' });
  // The connection reads its address when it is loaded.
  Object.assign(environment, service.settings);
  const { startConnection, getGlobalTCPManager } = await import('../im/coordinator');
  ({ FriendSettings } = await import('./FriendSettings'));
  await sqliteService.init();
  startConnection();
  const credentials = { phone: '13800000001', password: 'demo1234', registerId: '', channelId: 1 };
  own = (await completeAuthentication(await authApi.login(credentials))).id;
  userId = service.context.accounts.byPhone('13800000002')?.id ?? '';
  await waitFor(() => expect(getGlobalTCPManager().isLoggedIn).toBe(true), { timeout: 5000 });
  await refreshFriends();
});

beforeEach(async () => {
  await render(<Settings />, {
    wrapper: ({ children }) => (
      <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
    ),
  });
});

afterAll(async () => {
  await clearLocalAuth();
  await service.stop();
  await sqliteService.deleteDatabase();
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
    expect(await friendDAO.getFriendByFriendId(own, userId)).toMatchObject(kept),
  );
  await friendDAO.deleteAll();
  await refreshFriends();
  expect(await friendDAO.getFriendByFriendId(own, userId)).toMatchObject(kept);
});

test('a switch goes back when the server can not be asked', async () => {
  service.faults.onRequest(({ path }) =>
    path.endsWith('/editFriendStarTag') ? { status: 503, body: '' } : undefined,
  );
  await userEvent.press(screen.getByRole('switch', { name: '设为星标朋友', checked: true }));
  await waitFor(() => expect(mockShowAlert).toHaveBeenCalledWith('提示', '设置星标失败'));
  await screen.findByRole('switch', { name: '设为星标朋友', checked: true });
});
