import { type MessageReminder, STALE_ATTEMPT } from '../../storage/messages/reminderDAO';

type Waiting = Pick<MessageReminder, 'remindAt' | 'retryCount' | 'sendingAt'>;

const FIRST_RETRY = 5000;
const LONGEST_RETRY = 300_000;

/** Milliseconds until the first of the reminders wants a check. Null when there are none. */
export function waitForNextCheck(reminders: readonly Waiting[], now: number): number | null {
  if (reminders.length === 0) return null;
  return Math.min(...reminders.map(reminder => waitFor(reminder, now)));
}

function waitFor({ remindAt, retryCount, sendingAt }: Waiting, now: number): number {
  if (remindAt > now) return remindAt - now;
  const backOff = Math.min(LONGEST_RETRY, FIRST_RETRY * 2 ** retryCount);
  return sendingAt === null ? backOff : Math.max(FIRST_RETRY, sendingAt + STALE_ATTEMPT - now);
}
