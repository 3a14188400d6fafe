/** Which web pages may be told who the person is, and how an address forgets it again. */
import { getCurrentConfig } from './config';

/** Whether a token or a sign-on code may go there: only to the SaaS and approval servers. */
export function mayGetCredentials(address: string): boolean {
  const { flowableUrl, approvalUrl, otherOwnPages } = getCurrentConfig();
  const origin = originOf(address);
  return (
    origin !== null && [flowableUrl, approvalUrl, ...otherOwnPages].map(originOf).includes(origin)
  );
}

/**
 * For copying, sharing and keeping. Pages also take parameters behind the "#". On another site's page a
 * code or a token is part of the link: an invitation's, or a share.
 */
export function withoutCredentials(address: string): string {
  if (!mayGetCredentials(address)) return address;
  return address.replace(/([?#])([^?#]*)/g, (whole, mark: string, query: string) => {
    const parameters = query.split('&');
    const kept = parameters.filter(parameter => !CREDENTIAL.test(parameter));
    if (kept.length === parameters.length) return whole;
    return kept.length > 0 ? mark + kept.join('&') : '';
  });
}

const CREDENTIAL = /^(\w*token|code|tenantId|veyUserId|phone)=/i;

/** Null for a host with anything odd in it, "\" or "@": web views don't agree where that leads. */
export function originOf(address: string): string | null {
  const [start = ''] = /^https?:\/\/[\w.:[\]-]+(?=[/?#]|$)/i.exec(address) ?? [];
  try {
    return new URL(start).origin;
  } catch {
    return null;
  }
}
