import { renderHook } from '@testing-library/react-native';
import { appActivity } from '../platform/system/activity';
import type { ActivityState } from '../platform/system/activity.types';
import { useAuthBootstrap } from './authBootstrap';
import { useAuthStore } from './authStore';
import { authSessionManager } from './sessionManager';

test('checks the session at the start and at each return to the foreground', async () => {
  let setActivity: (state: ActivityState) => void = () => {};
  const unsubscribe = jest.fn();
  jest.spyOn(appActivity, 'current').mockReturnValue('active');
  jest.spyOn(appActivity, 'subscribe').mockImplementation(listener => {
    setActivity = listener;
    return unsubscribe;
  });
  const checkToken = jest.spyOn(authSessionManager, 'getValidAccessToken').mockResolvedValue('a');

  const { unmount } = await renderHook(useAuthBootstrap);
  expect(useAuthStore.getState()).toMatchObject({ _hasHydrated: true, _bootstrapComplete: true });

  for (const state of ['inactive', 'background', 'active'] as const) setActivity(state);
  expect(checkToken).toHaveBeenCalledTimes(1);
  await unmount();
  expect(unsubscribe).toHaveBeenCalled();
});
