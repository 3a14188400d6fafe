/** Signed texts in the form of JSON Web Tokens. */
import { createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto';
import type { DatabaseSync } from 'node:sqlite';
import { asFields, type Fields } from '../../src/core/read';

export type Tokens = ReturnType<typeof createTokens>;

export function createTokens(database: DatabaseSync, now: () => number) {
  database.exec('CREATE TABLE IF NOT EXISTS token_key (key BLOB NOT NULL)');
  const stored = database.prepare('SELECT key FROM token_key').get()?.key;
  const key = stored instanceof Uint8Array ? stored : randomBytes(32);
  if (key !== stored) database.prepare('INSERT INTO token_key VALUES (?)').run(key);

  const signature = (content: string) => createHmac('sha256', key).update(content).digest();

  return {
    sign(claims: Fields, expiresAt: number): string {
      // The id tells apart two tokens of the same second.
      const payload = { ...claims, exp: Math.floor(expiresAt / 1000), jti: randomUUID() };
      const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(payload)}`;
      return `${content}.${signature(content).toString('base64url')}`;
    },

    /** Always the same for one text, and nobody else can work it out. */
    derive: (text: string) => signature(`derived ${text}`).toString('base64url'),

    /** The claims of a token that this service signed and that has not expired. */
    read(token: string): Fields | undefined {
      const [header, payload, given, ...rest] = token.split('.');
      if (!header || !payload || !given || rest.length > 0) return undefined;
      const expected = signature(`${header}.${payload}`);
      const actual = Buffer.from(given, 'base64url');
      if (actual.length !== expected.length || !timingSafeEqual(actual, expected)) return undefined;
      const claims = asFields(JSON.parse(Buffer.from(payload, 'base64url').toString()));
      return Number(claims.exp) * 1000 > now() ? claims : undefined;
    },
  };
}

const encode = (part: Fields) => Buffer.from(JSON.stringify(part)).toString('base64url');
