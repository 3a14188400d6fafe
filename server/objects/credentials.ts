/** Temporary credentials, and the check of a request that was signed with them. */

import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { MINUTE } from '../../src/core/time/durations';
import type { Context, Session } from '../context';

const BUCKET = 'chengyu';
const LIFETIME = 60 * MINUTE;
const TOLERATED_SKEW = 15 * MINUTE;

type Objection =
  | 'AccessDenied'
  | 'InvalidAccessKeyId'
  | 'SecurityTokenExpired'
  | 'RequestTimeTooSkewed'
  | 'SignatureDoesNotMatch';

export type Credentials = ReturnType<typeof createCredentials>;

interface Issued {
  session: Session;
  secret: string;
  token: string;
  expiresAt: number;
}

/** In memory: each upload asks for its own. They end with the session that has asked. */
export function createCredentials({ now, accounts }: Context) {
  const issued = new Map<string, Issued>();
  accounts.onSessionEnd(({ id: ended }) => {
    for (const [id, { session }] of issued) if (session.id === ended) issued.delete(id);
  });
  const random = () => randomBytes(24).toString('base64url');

  return {
    issue(session: Session) {
      // The oldest come first, and there can be very many.
      for (const [id, { expiresAt }] of issued) {
        if (expiresAt + LIFETIME >= now()) break;
        issued.delete(id);
      }
      const [accessKeyId, secret, token] = [`STS.${random()}`, random(), random()];
      issued.set(accessKeyId, { session, secret, token, expiresAt: now() + LIFETIME });
      return { bucket: BUCKET, accessKeyId, accessKeySecret: secret, securityToken: token };
    },

    /** Who may PUT this key; otherwise what speaks against it. */
    signerOf(key: string, header: (name: string) => string | undefined): Session | Objection {
      const [, id = '', signature = ''] =
        /^OSS (\S+):(\S+)$/.exec(header('Authorization') ?? '') ?? [];
      const date = header('x-oss-date') ?? '';
      if (!id || Number.isNaN(Date.parse(date))) return 'AccessDenied';
      const known = issued.get(id);
      if (!known || known.token !== header('x-oss-security-token')) return 'InvalidAccessKeyId';
      if (known.expiresAt < now()) return 'SecurityTokenExpired';
      if (Math.abs(Date.parse(date) - now()) > TOLERATED_SKEW) return 'RequestTimeTooSkewed';

      const signed = `PUT\n\n${header('Content-Type') ?? ''}\n${date}\nx-oss-date:${date}\nx-oss-security-token:${known.token}\n/${BUCKET}/${key}`;
      const expected = createHmac('sha1', known.secret).update(signed).digest();
      const given = Buffer.from(signature, 'base64');
      const isRight = given.length === expected.length && timingSafeEqual(given, expected);
      return isRight ? known.session : 'SignatureDoesNotMatch';
    },
  };
}
