/**
 * What features leave on the device for an account. It goes at sign-out whether or not they were
 * opened in this run, so it stands here and not with them; each fetches its code when it is due.
 */

import { registerSignOutStep } from '../auth/signOut';
import { StorageUtils } from '../core/device/keyValue';
import { pushService } from '../core/device/push';

const forget = (key: string) => () => StorageUtils.remove(key);

const ON_THE_DEVICE: Record<string, (userId: string) => unknown> = {
  好友持久化: forget('friend-storage'),
  群组持久化: forget('group-storage'),
  收藏持久化: forget('favorite-storage'),
  贴图持久化: forget('sticker-storage'),
  通知: pushService.clearNotifications,
  分享任务: async () =>
    (await import('../chat/share/shareStore')).useIncomingShareStore
      .getState()
      .discardTargetedTasks(),
  打卡提醒通知: async () =>
    (await import('../attendance/clock/reminders')).AttendanceReminderScheduler.cancelAll(),
  考勤持久化: forget('attendance-storage'),
  客户导出文件: async () => (await import('../enterprise/customers/exportedFiles')).removeExports(),
};

export function registerDeviceSteps(): void {
  for (const [label, clear] of Object.entries(ON_THE_DEVICE)) {
    registerSignOutStep(label, clear, 'device');
  }
}
