/** What the agent's own page may do, and when it needs a new ticket. */
import { clamp } from '../../core/clamp';
import { isHttpUrl } from '../../core/webAddress';

const RECONNECT = 'quibex-agent://reconnect';

/** Where an address goes that the page is about to load. */
export function judgeRequest(
  url: string,
  ticketUrl: string,
): 'reconnect' | 'page' | 'browser' | 'system' {
  if (url === RECONNECT) return 'reconnect';
  if (/^(about|data):/.test(url)) return 'page';
  if (!isHttpUrl(url)) return 'system';
  return parseHost(url) === parseHost(ticketUrl) ? 'page' : 'browser';
}

/** A timer that is set for longer fires at once. */
const LONGEST_TIMER = 2 ** 31 - 1;

/** Milliseconds: a minute before the session ends. */
export const renewalDelay = (lifetimeSeconds: number) =>
  clamp((lifetimeSeconds - 60) * 1000, 1000, LONGEST_TIMER);

/** With its port and whatever stands before an "@". */
const parseHost = (url: string) => /^https?:\/\/([^/?#]*)/i.exec(url)?.[1]?.toLowerCase();
