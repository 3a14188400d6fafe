/** Temporary credentials, and the check of a request that was signed with them. */

import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { MINUTE } from '../../src/core/time/durations';
import type { Context } from '../context';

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

/** In memory: each upload asks for its own. */
export function createCredentials({ now }: Context) {
  const issued = new Map<string, { secret: string; token: string; expiresAt: number }>();
  const random = () => randomBytes(24).toString('base64url');

  return {
    issue() {
      for (const [id, { expiresAt }] of issued) if (expiresAt + LIFETIME < now()) issued.delete(id);
      const [accessKeyId, secret, token] = [`STS.${random()}`, random(), random()];
      issued.set(accessKeyId, { secret, token, expiresAt: now() + LIFETIME });
      return { bucket: BUCKET, accessKeyId, accessKeySecret: secret, securityToken: token };
    },

    /** Undefined when the PUT of this key is in order. */
    objectionTo(key: string, header: (name: string) => string | undefined): Objection | undefined {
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
      return isRight ? undefined : 'SignatureDoesNotMatch';
    },
  };
}
