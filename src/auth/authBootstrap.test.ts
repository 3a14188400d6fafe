import { act, renderHook } from '@testing-library/react-native';
import { appActivity } from '../platform/system/activity';
import type { ActivityState } from '../platform/system/activity.types';
import { registerSignInTask, useAuthBootstrap } from './authBootstrap';
import { useAuthStore } from './authStore';
import { authSessionManager } from './sessionManager';

test('follows sign-ins and returns to the foreground', async () => {
  let setActivity: (state: ActivityState) => void = () => {};
  const unsubscribe = jest.fn();
  jest.spyOn(appActivity, 'current').mockReturnValue('active');
  jest.spyOn(appActivity, 'subscribe').mockImplementation(listener => {
    setActivity = listener;
    return unsubscribe;
  });
  const checkToken = jest.spyOn(authSessionManager, 'getValidAccessToken').mockResolvedValue('a');
  const task = jest.fn(async () => {});
  registerSignInTask(task);

  const { unmount } = await renderHook(useAuthBootstrap);
  expect(useAuthStore.getState()).toMatchObject({ _hasHydrated: true, _bootstrapComplete: true });
  expect(task).not.toHaveBeenCalled();

  await act(() => useAuthStore.getState().setSession({ id: '1' }, { refreshToken: 'r' }));
  await act(() => useAuthStore.getState().updateUser({ nickname: '小张' }));
  expect(task).toHaveBeenCalledTimes(1);

  for (const state of ['inactive', 'background', 'active'] as const) setActivity(state);
  expect(checkToken).toHaveBeenCalledTimes(1);
  await unmount();
  expect(unsubscribe).toHaveBeenCalled();
});
