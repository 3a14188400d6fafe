/** What the agent's own page may do, and when it needs a new ticket. */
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

/** Milliseconds: a minute before the session ends. */
export const renewalDelay = (lifetimeSeconds: number) =>
  Math.max(1000, (lifetimeSeconds - 60) * 1000);

/** With its port and whatever stands before an "@". */
const parseHost = (url: string) => /^https?:\/\/([^/?#]*)/i.exec(url)?.[1]?.toLowerCase();
