/**
 * Lets a web page of the company's work in the person's name. Only pages of the origin that the
 * browser was opened on are told, wherever the person goes from there.
 */
import { originOf } from '../../core/ownPages';
import { HOUR } from '../../core/time/durations';

interface Credentials {
  saasToken: string;
  tenantId: string;
}

export const credentialHeaders = ({ saasToken, tenantId }: Credentials) => ({
  Authorization: `Bearer ${saasToken}`,
  'TENANT-ID': tenantId,
  'X-Tenant-Id': tenantId,
});

/** Runs in a page, of whatever origin, and leaves the credentials where the company's pages look. */
export function credentialScript(url: string, { saasToken, tenantId }: Credentials): string {
  const local = {
    token: saasToken,
    tenantId,
    uni_id_token: saasToken,
    'uni-storage-token': saasToken,
    'uni-storage-tenantId': tenantId,
    saasToken,
    TENANT_ID: tenantId,
    Authorization: `Bearer ${saasToken}`,
  };
  const session = { token: saasToken, tenantId, saasToken };
  // A page can put anything in the place of what it is asked with, but for its location. Only the
  // frame that a browser opens with the script alone has none, and no script before this one.
  return `(() => {
  const origin = location.protocol === 'about:' ? self.origin : location.origin;
  if (origin !== ${literal(originOf(url))}) return;
  try {
    const store = (storage, entries) => {
      for (const [key, value] of Object.entries(entries)) storage.setItem(key, value);
    };
    store(localStorage, ${literal(local)});
    store(localStorage, { uni_id_token_expired: String(Date.now() + ${2 * HOUR}) });
    store(sessionStorage, ${literal(session)});
    console.log('[VeyApp] Credentials injected successfully');
  } catch (error) {
    console.error('[VeyApp] Failed to inject credentials:', error);
  }
})();
true;`;
}

const NAMES = [
  ...['token', 'tenantId', 'saasToken', 'TENANT_ID', 'Authorization'],
  ...['uni_id_token', 'uni_id_token_expired', 'uni-storage-token', 'uni-storage-tenantId'],
];

/** Takes them away again. What else the pages keep is theirs. */
export const forgetScript = `for (const name of ${JSON.stringify(NAMES)}) localStorage.removeItem(name);`;

/** "<" could end the script element that the text stands in. */
const literal = (value: unknown) => JSON.stringify(value).replaceAll('<', '\\u003c');
