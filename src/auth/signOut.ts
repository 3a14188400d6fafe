/**
 * Leaves nothing of the account that signs out for the next one. Messages, conversations, friends,
 * reminders, cached files, settings and what is half written stay on the device.
 */
import { singleFlight } from '../core/async/singleFlight';
import { StorageUtils } from '../core/device/keyValue';
import { logWarn } from '../core/log';
import { deleteStoredSession, useAuthStore } from './authStore';
import { ownUserId } from './ownUser';

/**
 * "first": what could write something new. "memory": stores, all in one moment. "device": what
 * outlives the run; app/signOutSteps.ts lists it.
 */
type Moment = 'first' | 'memory' | 'device';

const steps = new Map<string, { moment: Moment; clear(userId: string): unknown }>();

/** Whoever holds something of the account says how to clear it. A failure is logged under the label. */
export function registerSignOutStep(
  label: string,
  clear: (userId: string) => unknown,
  moment: Moment = 'memory',
): void {
  steps.set(label, { moment, clear });
}

/** Names the tables still to be emptied. Stored, because the app may end before it is done. */
const PENDING_TABLES = 'pending-account-cleanup';
const TABLES = ['本地用户缓存', '消息发件箱', '同步发件箱', '群目录'] as const;
type AccountTable = (typeof TABLES)[number];

let clearing: Promise<unknown> = Promise.resolve();

/** Never rejects: a step that fails is logged, and the others still run. */
export async function clearLocalAuth(): Promise<void> {
  const userId = ownUserId();
  const run = (due: Moment) =>
    [...steps]
      .filter(([, { moment }]) => moment === due)
      .map(([label, { clear }]) => runSafely(label, () => clear(userId)));

  run('first');
  await StorageUtils.setObject(PENDING_TABLES, TABLES);

  // Without a pause in between, so that nobody sees half an account.
  run('memory');
  useAuthStore.getState().clearSession();
  // Only now: as long as the session stands, an answer that comes for it is stored.
  const tables = runSafely('本地数据库', async () => {
    const { sqliteService } = await import('../storage');
    if (sqliteService.isReady()) await clearTables(TABLES);
  });
  clearing = Promise.all([clearing, tables]);
  // Begun at once: the next person may sign in before the rest is done, and theirs must stay.
  await Promise.all([tables, runSafely('auth 持久化', deleteStoredSession), ...run('device')]);
}

/** Empties the tables that an earlier sign-out could not: the database was closed, or it failed. */
export const flushPendingLocalAuthCleanup = singleFlight(async () => {
  await clearing;
  const pending = await StorageUtils.getObject<AccountTable[]>(PENDING_TABLES);
  if (pending) await clearTables(pending);
});

async function clearTables(tables: readonly AccountTable[]): Promise<void> {
  const failed: AccountTable[] = [];
  for (const table of tables) {
    const clear = async () => (await import('./accountTables')).clearAccountTable(table);
    if (!(await runSafely(table, clear))) failed.push(table);
  }
  if (failed.length > 0) await StorageUtils.setObject(PENDING_TABLES, failed);
  else await StorageUtils.remove(PENDING_TABLES);
}

async function runSafely(label: string, step: () => unknown): Promise<boolean> {
  try {
    await step();
    return true;
  } catch (error) {
    logWarn(`[auth] 退出登录清理失败：${label}`, error);
    return false;
  }
}
