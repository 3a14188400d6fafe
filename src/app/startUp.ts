/** What runs once the person has agreed and the session is read, and again at each sign-in or sign-out. */
import { restoreCachedProfile } from '../auth/accountTables';
import { useAuthStore } from '../auth/authStore';
import { flushPendingLocalAuthCleanup } from '../auth/signOut';
import { logError } from '../core/log';
import { sqliteService } from '../storage';

/** In this order. One that fails is logged, and the next still runs. */
const STEPS: Record<string, () => unknown> = {
  database: () => sqliteService.ensureOpen(),
  'clean-up of the last account': flushPendingLocalAuthCleanup,
  profile: restoreCachedProfile,
  'file cache': async () =>
    (await import('../storage/fileCache/fileCacheManager')).fileCacheManager.init(),
  async moderation() {
    // It is asked for once, and the server tells it only to somebody who is signed in.
    if (!useAuthStore.getState().isAuthenticated) return;
    void (await import('../media/moderation/setting')).initNsfwGateConfig();
  },
};

export async function startUp(): Promise<void> {
  for (const [name, step] of Object.entries(STEPS)) {
    try {
      await step();
    } catch (error) {
      logError(`[App] Init failed: ${name}`, error);
    }
  }
}
