/**
 * Which pages may talk to the service. Any web page can send requests to this machine, also under a
 * name of its own that leads here; only a phone's page, or no page at all, is answered.
 */
import { isIP } from 'node:net';

interface Caller {
  /** The address that was called, "localhost:8085". */
  host?: string | undefined;
  /** The page that calls; missing for programs and for a page's own plain requests. */
  origin?: string | undefined;
}

export function isWelcome({ host = '', origin }: Caller): boolean {
  const address = URL.parse(`http://${host}`);
  const name = address?.hostname.replace(/^\[|\]$/g, '') ?? '';
  const isNamedByUs = name === 'localhost' || isIP(name) !== 0;
  return isNamedByUs && (!origin || origin === address?.origin);
}
