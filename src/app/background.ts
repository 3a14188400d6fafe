/** What features do without a screen, for as long as somebody is signed in. */
import { logError } from '../core/log';

/** Begins the work. What goes on returns the function that ends it. */
type Work = (() => () => void) | (() => void);

const WORK: Record<string, () => Promise<Work>> = {
  badge: async () => (await import('./notices/appBadge')).followUnreadCount,
  calls: async () => (await import('../calls/callService')).watchCalls,
  groups: async () => (await import('../im/groups/groupSync')).preloadGroups,
  friends: async () => (await import('../im/people/friendSync')).preloadFriends,
  workingHours: async () => (await import('../attendance/clock/reminders')).forgetFormerHours,
  reminders: async () => (await import('../chat/reminders/reminderService')).watchReminders,
  shares: async () => (await import('../chat/share/coordinator')).startIncomingShares,
  contacts: async () => (await import('./tabs/readyContacts')).keepContactsReady,
  offlineCopy: async () => (await import('../platform/system/offlineCopy')).keepWholeApp,
  workspace: async () =>
    (await import('../company/workspaces/forgetFormerWorkspace')).forgetFormerWorkspace,
};

/** Begins all of it once the start is done. Returns the function that ends it. */
export function runInBackground(started: Promise<void>): () => void {
  let isOver = false;
  const ends: (() => void)[] = [];
  for (const [name, load] of Object.entries(WORK)) {
    started
      .then(load)
      .then(begin => {
        const end = isOver ? undefined : begin();
        if (end) ends.push(end);
      })
      .catch(error => logError(`[App] Background work failed to begin (${name}):`, error));
  }
  return () => {
    isOver = true;
    for (const end of ends) end();
  };
}
