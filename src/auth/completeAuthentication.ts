import { pushService } from '../core/device/push';
import { type UserProfile, useAuthStore } from './authStore';
import { cacheProfile, fetchProfile } from './profile';
import { normalizeSession } from './signInReply';
import { flushPendingLocalAuthCleanup } from './signOut';

/** Turns the reply of any sign-in into a signed-in app; the navigator follows by itself. */
export async function completeAuthentication(reply: unknown): Promise<UserProfile> {
  const session = normalizeSession(reply, Date.now());
  const { replaceSession, clearSession, setSession } = useAuthStore.getState();
  // What the last account left must be gone before anything of this one is written.
  await flushPendingLocalAuthCleanup();
  replaceSession(session);
  const profile = await fetchProfile().catch(error => {
    clearSession('user-profile-request-failed');
    throw error;
  });
  // The request may have renewed the tokens, which spends those of the reply: the held ones stay.
  const { saasToken, saasTenantId, saasCompanyId, workspaceMode } = session;
  setSession(profile, { saasToken, saasTenantId, saasCompanyId, workspaceMode });
  pushService.resumePush();
  await cacheProfile(profile);
  return profile;
}
