/** Signing in and out for screens: with a busy flag and the words for what went wrong. */
import { useState } from 'react';
import { APP_CONFIG } from '../core/config';
import { getPushRegisterId } from '../core/device/push';
import { logDebug, logError } from '../core/log';
import { authApi, type SignInReply } from './authApi';
import { getAuthErrorMessage } from './authErrorMessage';
import { useAuthStore } from './authStore';
import { completeAuthentication } from './completeAuthentication';
import { getDeviceInfo } from './http/deviceInfo';
import { authSessionManager } from './sessionManager';

const { channelId } = APP_CONFIG;

/** By the way of signing in, for a failure that has no words of its own. */
const FAILURES = { 登录: '登录失败', 短信登录: '登录失败', 注册: '注册失败' };

export function useAuth() {
  const [loading, setLoading] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const user = useAuthStore(state => state.user);

  /** The failure also reaches the caller. */
  async function run<Result>(fallback: string, operation: () => Promise<Result>): Promise<Result> {
    setLoading(true);
    setError(null);
    try {
      return await operation();
    } catch (reason) {
      setError(getAuthErrorMessage(reason, fallback));
      throw reason;
    } finally {
      setLoading(false);
    }
  }

  const signIn = (way: keyof typeof FAILURES, ask: (registerId: string) => Promise<SignInReply>) =>
    run(FAILURES[way], async () => {
      const reply = await ask(await getPushRegisterId());
      logDebug(`[useAuth] ${way}成功`);
      return completeAuthentication(reply);
    });

  return {
    loading,
    error,
    user,
    clearError: () => setError(null),

    checkPhoneStatus: (phone: string) =>
      run('检查手机号失败', () => authApi.getPhoneStatus({ phone, channelId })),

    login: ({ phone, password = '' }: { phone: string; password?: string }) =>
      signIn('登录', registerId => authApi.login({ phone, password, registerId, channelId })),

    loginBySms: (phone: string, code: string) =>
      signIn('短信登录', registerId => authApi.loginBySms({ phone, code, registerId, channelId })),

    register: ({
      code,
      ...person
    }: {
      phone: string;
      code: string;
      password: string;
      name: string;
    }) =>
      signIn('注册', async registerId => {
        const device = await getDeviceInfo();
        return authApi.register({ ...person, smsCode: code, registerId, channelId, ...device });
      }),

    sendSmsCode: (phone: string) =>
      run('发送验证码失败', () => authApi.sendVerificationSmsCode(phone)),

    /** Shows the profile that this device keeps of the signed-in user. Never rejects. */
    loadUserFromStorage: () =>
      import('./accountTables')
        .then(({ restoreCachedProfile }) => restoreCachedProfile())
        .catch(reason => logError('[useAuth] Failed to load user from SQLite:', reason)),

    async logout(): Promise<void> {
      setLoading(true);
      try {
        await authSessionManager.logout();
      } finally {
        setLoading(false);
      }
    },
  };
}
