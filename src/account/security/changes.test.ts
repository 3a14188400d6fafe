import { waitFor } from '@testing-library/react-native';
import { signIn, startPhone } from '../../../test/phone';
import { authApi } from '../../auth/authApi';
import { useAuthStore } from '../../auth/authStore';
import { completeAuthentication } from '../../auth/completeAuthentication';
import { PERSONAL_SPACE } from '../../auth/workspace/currentWorkspace';
import { switchToPersonal } from '../../auth/workspace/workspace';

const mockShowAlert = jest.fn();
jest.mock('../../platform/dialogs/alert', () => ({
  showAlert: (...alert: unknown[]) => mockShowAlert(...alert),
}));
jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../../platform/network/reachability', () => ({ reachability: { subscribe: () => {} } }));
jest.mock('../../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));

let phone: Awaited<ReturnType<typeof startPhone>>;
let changes: typeof import('./changes');
beforeAll(async () => {
  for (const level of ['debug', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockImplementation();
  phone = await startPhone();
  changes = await import('./changes');
});
afterAll(() => phone.stop());

const isSignedIn = () => useAuthStore.getState().isAuthenticated;
const login = async (credentials: { phone: string; password: string }) =>
  completeAuthentication(await authApi.login({ ...credentials, registerId: '', channelId: 1 }));

async function codeFor(number: string): Promise<string> {
  await authApi.sendVerificationSmsCode(number, 'FORGET_PASSWORD');
  return phone.service.lastSmsCode(number) ?? '';
}

async function untilConnected(): Promise<void> {
  const { getGlobalTCPManager } = await import('../../im/connection/coordinator');
  await waitFor(() => expect(getGlobalTCPManager().isLoggedIn).toBe(true));
}

test('the phone is connected again after a refused change of password, and after one that is made', async () => {
  await expect(changes.changePassword('0', 'new secret', login)).rejects.toThrow('验证码');
  await untilConnected();
  await changes.changePassword(await codeFor('13800000001'), 'new secret', login);
  await untilConnected();
  expect(mockShowAlert).toHaveBeenLastCalledWith('提示', '密码修改成功，已自动登录');
});

test('whoever changes their password works on where they were', async () => {
  await switchToPersonal();
  await changes.changePassword(await codeFor('13800000001'), 'another secret', login);
  await waitFor(() => expect(useAuthStore.getState().workspace).toEqual(PERSONAL_SPACE));
});

test('a password counts as changed although the new sign-in fails', async () => {
  const offline = () => Promise.reject(new Error('offline'));
  await changes.changePassword(await codeFor('13800000001'), 'newer secret', offline);
  expect(mockShowAlert).toHaveBeenLastCalledWith('提示', '密码已修改，请重新登录');
  expect(isSignedIn()).toBe(false);
});

test('only a failure of the closing itself leaves an account open', async () => {
  await completeAuthentication(await signIn('13800000004'));
  let broken = '/closeUser';
  phone.service.faults.onRequest(({ path }) =>
    path.endsWith(broken) ? { status: 503, body: '' } : undefined,
  );
  await expect(changes.closeAccount()).rejects.toThrow();
  expect(isSignedIn()).toBe(true);

  broken = '/logout';
  await changes.closeAccount();
  expect(isSignedIn()).toBe(false);
  await expect(signIn('13800000004')).rejects.toThrow('手机号或密码错误');
});
