/**
 * Leaves nothing of the account that signs out for the next one. Messages, conversations, friends,
 * reminders, cached files and settings stay on the device.
 */
import { StorageUtils } from '../core/device/keyValue';
import { logWarn } from '../core/log';
import { groupDAO, messageOutboxDAO, sqliteService, syncDAO, userDAO } from '../storage';
import { deleteStoredSession, useAuthStore } from './authStore';

/** What higher floors clear, with the names under which a failure is logged. */
const STEPS = {
  connection: '连接',
  attendanceReminders: '打卡提醒通知',
  friends: '好友',
  groups: '群组',
  messages: '消息',
  call: '通话',
  customerService: '客服',
  attendance: '考勤',
  favorites: '收藏',
  stickers: '贴图',
  banner: '消息横幅',
  organization: '所选组织',
  shareTasks: '分享任务',
};

export type SignOutStep = keyof typeof STEPS;

const IN_MEMORY: SignOutStep[] = [
  'friends',
  'groups',
  'messages',
  'call',
  'customerService',
  'attendance',
  'favorites',
  'stickers',
  'banner',
  'organization',
];

/** By key, since a store whose feature was not opened this time has nobody to delete its copy. */
const STORED_COPIES = [
  'friend-storage',
  'group-storage',
  'favorite-storage',
  'sticker-storage',
  'attendance-storage',
];

/** Tables that hold rows of the signed-in account only. */
const TABLES = [
  { label: '本地用户缓存', clear: () => userDAO.deleteAll() },
  { label: '消息发件箱', clear: () => messageOutboxDAO.clear() },
  { label: '同步发件箱', clear: () => syncDAO.clearOutbox() },
  { label: '群目录', clear: () => groupDAO.deleteAll() },
];

/** Names the tables still to be emptied. Stored, because the app may end before it is done. */
const PENDING_TABLES = 'pending-account-cleanup';

const registered = new Map<SignOutStep, () => unknown>();

/** Whoever holds something of the account says how to clear it; when that happens is decided here. */
export function registerSignOutStep(step: SignOutStep, clear: () => unknown): void {
  registered.set(step, clear);
}

/** Never rejects: a step that fails is logged, and the others still run. */
export async function clearLocalAuth(): Promise<void> {
  run('connection');
  await clearTables(TABLES.map(({ label }) => label));
  run('attendanceReminders');

  // Without a pause in between, so that nobody sees half an account.
  for (const step of IN_MEMORY) run(step);
  useAuthStore.getState().clearSession();
  // Begun at once: the next person may sign in before the rest is done, and theirs must stay.
  const copies = Promise.all([
    runSafely('auth 持久化', deleteStoredSession),
    ...STORED_COPIES.map(key => StorageUtils.remove(key)),
  ]);

  await run('shareTasks');
  await copies;
}

/** Empties the tables that an earlier sign-out could not: the database was closed, or it failed. */
export async function flushPendingLocalAuthCleanup(): Promise<void> {
  const pending = await StorageUtils.getObject<string[]>(PENDING_TABLES);
  if (pending) await clearTables(pending);
}

async function clearTables(labels: string[]): Promise<void> {
  await StorageUtils.setObject(PENDING_TABLES, labels);
  if (!sqliteService.isReady()) return;
  const failed: string[] = [];
  for (const { label, clear } of TABLES) {
    if (labels.includes(label) && !(await runSafely(label, clear))) failed.push(label);
  }
  if (failed.length > 0) await StorageUtils.setObject(PENDING_TABLES, failed);
  else await StorageUtils.remove(PENDING_TABLES);
}

const run = (step: SignOutStep) => runSafely(STEPS[step], () => registered.get(step)?.());

async function runSafely(label: string, step: () => unknown): Promise<boolean> {
  try {
    await step();
    return true;
  } catch (error) {
    logWarn(`[auth] 退出登录清理失败：${label}`, error);
    return false;
  }
}
