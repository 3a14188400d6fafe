import { renderHook } from '@testing-library/react-native';
import { pushService } from '../../core/device/push';
import { notifyNavigationReady, setNavigationRef } from '../../core/navigation/navigation';
import { useNotifications } from './useNotifications';

test('a tap opens its chat also where Android has closed the window, but not the app', async () => {
  const register = jest.spyOn(pushService, 'registerHandler');
  const { unmount } = await renderHook(useNotifications);
  await unmount();
  const handlers = new Map(register.mock.calls);
  handlers.get('navigateToChat')?.({ conversationId: 'li', name: '李娜', isGroup: false });
  await new Promise(setImmediate);

  const navigate = jest.fn();
  setNavigationRef({
    isReady: () => true,
    getCurrentRoute: () => undefined,
    getRootState: () => undefined,
    navigate,
  });
  notifyNavigationReady();
  const params = { sessionId: 'li', name: '李娜', isGroup: false };
  expect(navigate.mock.calls).toEqual([['ChatRoom', params]]);
});
