import { DAY } from '../core/time/durations';

export const CHAT_FILE_EXPIRY_MS = 30 * DAY;

/** Whether the remote copy of a file or video that was sent at this time counts as gone. */
export const isChatFileExpired = (timestamp: unknown, now = Date.now()): boolean =>
  typeof timestamp === 'number' &&
  Number.isFinite(timestamp) &&
  now - timestamp > CHAT_FILE_EXPIRY_MS;
