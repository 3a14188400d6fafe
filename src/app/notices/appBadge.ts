/** Keeps the number on the app's icon equal to the signed-in user's unread messages. */

import { ownUserId } from '../../auth/ownUser';
import { latest } from '../../core/async/latest';
import { onReturnToForeground } from '../../core/device/foreground';
import { pushService } from '../../core/device/push';
import { syncEmitter } from '../../core/events';
import { logWarn } from '../../core/log';
import { sessionDAO, sqliteService } from '../../storage';

/** Returns the function that ends it. */
export function followUnreadCount(): () => void {
  const userId = ownUserId();
  const counts = latest();
  const refresh = async () => {
    const isNewest = counts.begin();
    if (!sqliteService.isReady()) return;
    try {
      const unread = await sessionDAO.getTotalUnreadCount(userId);
      if (isNewest()) pushService.setBadge(Math.max(0, unread));
    } catch (error) {
      logWarn('[useNotifications] Failed to refresh app badge:', error);
    }
  };

  const unsubscribe = [
    syncEmitter.on('dbInitialized', refresh),
    syncEmitter.on('sessionsChanged', refresh),
    onReturnToForeground(refresh),
  ];
  refresh();
  return () => {
    counts.cancel();
    for (const end of unsubscribe) end();
  };
}
