import { getPushRegisterId, pushService } from '../core/device/push';
import { logWarn } from '../core/log';
import { storeSession, type UserProfile, useAuthStore } from './authStore';
import { cacheProfile, fetchProfile } from './profile';
import { normalizeSession } from './signInReply';
import { flushPendingLocalAuthCleanup } from './signOut';
import { tellSignOut } from './untoldSignOuts';
import { fetchSaaSToken } from './workspace/workspace';

/** Turns the reply of any sign-in into a signed-in app; the navigator follows by itself. */
export async function completeAuthentication(reply: unknown): Promise<UserProfile> {
  const session = normalizeSession(reply, Date.now());
  const { user: before, replaceSession } = useAuthStore.getState();
  // What the last account left must be gone before anything of this one is written.
  await flushPendingLocalAuthCleanup();
  replaceSession(session);
  const profile = await fetchProfile().catch(error => {
    abandonSession();
    throw error;
  });
  // The request may have renewed the tokens, which spends those of the reply: the held ones stay.
  const { saasToken, saasTenantId, saasCompanyId, workspaceMode } = session;
  await storeSession(profile, { saasToken, saasTenantId, saasCompanyId, workspaceMode });
  pushService.resumePush();
  await cacheProfile(profile);
  // The root asks for the companies of a new user only, and a change of password brings none.
  if (before?.id === profile.id) await fetchSaaSToken();
  return profile;
}

/** The server has opened it, and would go on sending its notifications to this phone. */
function abandonSession(): void {
  const { refreshToken, clearSession } = useAuthStore.getState();
  clearSession('user-profile-request-failed');
  if (!refreshToken) return;
  getPushRegisterId()
    .then(registerId => tellSignOut({ refreshToken, registerId }))
    .catch(error => logWarn('[auth] Failed to end an unused session:', error));
}
