/** What features do without a screen, for as long as somebody is signed in. */
import { pause } from '../core/async/pause';
import { logError } from '../core/log';

/** Begins the work. What goes on returns the function that ends it. */
type Work = (() => () => void) | (() => void);

type Works = Record<string, () => Promise<Work>>;

/** Milliseconds. */
const NEXT_ATTEMPT = 10_000;

const WORK: Works = {
  badge: async () => (await import('./notices/appBadge')).followUnreadCount,
  network: async () => (await import('../core/query/queryClient')).followNetwork,
  calls: async () => (await import('../calls/callService')).watchCalls,
  groups: async () => (await import('../im/groups/groupSync')).preloadGroups,
  friends: async () => (await import('../im/people/friendSync')).preloadFriends,
  reminders: async () => (await import('../chat/reminders/reminderService')).watchReminders,
  shares: async () => (await import('../chat/share/coordinator')).startIncomingShares,
  contacts: async () => (await import('./tabs/readyContacts')).keepContactsReady,
  picked: async () => {
    const { sendPickedBefore } = await import('../chat/toolbar/sendPicked');
    return () => void sendPickedBefore();
  },
  offlineCopy: async () => (await import('../platform/system/offlineCopy')).keepWholeApp,
  workspace: async () =>
    (await import('../company/workspaces/forgetFormerWorkspace')).forgetFormerWorkspace,
};

/** Begins all of it once the start is done. Returns the function that ends it. */
export function runInBackground(started: Promise<void>, work: Works = WORK): () => void {
  let isOver = false;
  const ends: (() => void)[] = [];
  /** In a browser the code comes over the network, and without it no call rings. */
  async function loadPatiently(name: string, load: () => Promise<Work>): Promise<Work> {
    try {
      return await load();
    } catch (error) {
      logError(`[App] Background work was not loaded (${name}):`, error);
      await pause(NEXT_ATTEMPT);
      return isOver ? () => {} : loadPatiently(name, load);
    }
  }
  for (const [name, load] of Object.entries(work)) {
    started
      .then(() => loadPatiently(name, load))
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
