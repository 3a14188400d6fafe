/** For tests of one phone with everything behind its screens, and a friend's on a script. */
import { setTimeout as wait } from 'node:timers/promises';
import { PASSWORD } from '../server/seed';
import { type ServiceOptions, startService } from '../server/service';
import { TestPhone } from '../server/testing/testPhone';
import { authApi } from '../src/auth/authApi';
import { completeAuthentication } from '../src/auth/completeAuthentication';
import { clearLocalAuth } from '../src/auth/signOut';
import { environment } from '../src/platform/system/environment';
import { sqliteService } from '../src/storage';

/** Resolves when 张伟 is signed in and connected. Whatever uses the connection is imported after it. */
export async function startPhone(options?: ServiceOptions) {
  const service = await startService({ seed: 'people and conversations', ...options });
  // The connection reads its address when it is loaded.
  Object.assign(environment, service.settings);
  const { getGlobalTCPManager, startConnection } = await import('../src/im/connection/coordinator');
  await sqliteService.init();
  startConnection();
  const { id: own } = await completeAuthentication(await signIn('13800000001'));
  while (!getGlobalTCPManager().isLoggedIn) await wait(5);

  const friend = service.context.accounts.byPhone('13800000002')?.id ?? '';
  const { accessToken } = await signIn('13800000002');
  const login = { userId: friend, token: String(accessToken) };
  const friendsPhone = await TestPhone.logIn(service.imPort, login);

  async function stop(): Promise<void> {
    await clearLocalAuth();
    await friendsPhone.leave();
    await service.stop();
    await sqliteService.deleteDatabase();
  }
  return { service, own, friend, friendsPhone, stop };
}

export const signIn = (phone: string) =>
  authApi.login({ phone, password: PASSWORD, registerId: '', channelId: 1 });
