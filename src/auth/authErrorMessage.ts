import { messageOf } from '../core/errors';

/** Words for the user: the server's where it gave some. Blanks alone are none. */
export const getAuthErrorMessage = (error: unknown, fallback: string): string =>
  messageOf(error, '').trim() || fallback;
