/**
 * Who is signed in where: short access tokens, and a refresh token that changes with each renewal.
 * The former one holds until its successor is used, since the answer may never reach the phone.
 */

import { createHash, randomBytes } from 'node:crypto';
import type { DatabaseSync } from 'node:sqlite';
import { DAY, HOUR } from '../../src/core/time/durations';
import type { Company, Session } from '../context';
import { Refusal } from '../replies';
import type { Companies, CompanyChoice } from './companies';
import type { Tokens } from './tokens';

const ACCESS_LIFE = 2 * HOUR;
const REFRESH_LIFE = 30 * DAY;
/** Longer than an access token's: it is renewed along with that, never on its own. */
const SAAS_LIFE = DAY;

export type Sessions = ReturnType<typeof createSessions>;

export function createSessions(
  database: DatabaseSync,
  now: () => number,
  tokens: Tokens,
  companies: Companies,
  onEnd: (session: Session) => void,
) {
  database.exec(`
    CREATE TABLE IF NOT EXISTS sessions (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      account_id TEXT NOT NULL,
      refresh_hash TEXT UNIQUE NOT NULL,
      refresh_expires_at INTEGER NOT NULL,
      company_id INTEGER
    );
    CREATE TABLE IF NOT EXISTS former_refresh_tokens (
      id INTEGER PRIMARY KEY REFERENCES sessions ON DELETE CASCADE,
      refresh_hash TEXT UNIQUE NOT NULL,
      company_id INTEGER
    )`);

  /** The session, with the company in which the holder of this token believes to work. */
  const byRefreshToken = (refreshToken: string) =>
    database
      .prepare(
        `SELECT id, account_id, refresh_expires_at, held.company_id FROM sessions JOIN (
           SELECT id, company_id FROM sessions WHERE refresh_hash = ?1
           UNION ALL SELECT id, company_id FROM former_refresh_tokens WHERE refresh_hash = ?1
         ) AS held USING (id)`,
      )
      .get(hash(refreshToken));

  function end(which: 'id =' | 'account_id =' | 'refresh_expires_at <=', value: string | number) {
    const ended = database.prepare(`DELETE FROM sessions WHERE ${which} ? RETURNING *`).all(value);
    for (const row of ended) onEnd(toSession(row));
  }

  /** What the phone keeps. Without a company it works in the personal workspace. */
  function reply(session: Session, refreshToken: string, company: Company | undefined) {
    const accessTokenExpiresAt = now() + ACCESS_LIFE;
    return {
      accessToken: tokens.sign({ sub: session.accountId, sid: session.id }, accessTokenExpiresAt),
      refreshToken,
      accessTokenExpiresAt,
      refreshTokenExpiresAt: now() + REFRESH_LIFE,
      workspaceMode: company ? 'ENTERPRISE' : 'PERSONAL',
      ...(company && saasToken(session, company)),
    };
  }

  function saasToken({ id, accountId }: Session, company: Company) {
    const saasTokenExpiresAt = now() + SAAS_LIFE;
    return {
      saasToken: tokens.sign({ saas: accountId, sid: id, company: company.id }, saasTokenExpiresAt),
      saasTenantId: company.tenantId,
      saasCompanyId: company.id,
      saasTokenExpiresAt,
    };
  }

  /** The session, unless the user has signed out since. */
  function standing(id: unknown, accountId: unknown): Session | undefined {
    if (typeof id !== 'number' || typeof accountId !== 'string') return undefined;
    const row = database
      .prepare('SELECT 1 FROM sessions WHERE id = ? AND account_id = ?')
      .get(id, accountId);
    return row && { id, accountId };
  }

  return {
    open(accountId: string) {
      const [company] = companies.of(accountId);
      const refreshToken = newRefreshToken();
      end('refresh_expires_at <=', now());
      const { lastInsertRowid } = database
        .prepare(
          `INSERT INTO sessions (account_id, refresh_hash, refresh_expires_at, company_id)
           VALUES (?, ?, ?, ?)`,
        )
        .run(accountId, hash(refreshToken), now() + REFRESH_LIFE, company?.id ?? null);
      const session = { id: Number(lastInsertRowid), accountId };
      return { session, reply: reply(session, refreshToken, company) };
    },

    /** Stays in the workspace unless another is wanted. A refused wish leaves the token unspent. */
    renew(refreshToken: string, wanted: CompanyChoice & { workspaceMode?: string | undefined }) {
      const row = byRefreshToken(refreshToken);
      if (!row || Number(row.refresh_expires_at) <= now()) {
        throw new Refusal('000100', '登录凭证已失效，请重新登录', 401);
      }
      const session = toSession(row);

      const { companyId, tenantId, workspaceMode } = wanted;
      const isSwitch = Boolean(companyId || tenantId);
      const choice = isSwitch ? { companyId, tenantId } : { companyId: String(row.company_id) };
      const company =
        workspaceMode === 'PERSONAL' ? undefined : companies.find(session.accountId, choice);
      if (isSwitch && !company) throw new Refusal('000205', '你不是该企业的成员');

      // The same for each repetition: whichever answer the phone gets, its token is the right one.
      const next = tokens.derive(refreshToken);
      database
        .prepare('INSERT OR REPLACE INTO former_refresh_tokens VALUES (?, ?, ?)')
        .run(session.id, hash(refreshToken), row.company_id ?? null);
      database
        .prepare(
          'UPDATE sessions SET refresh_hash = ?, refresh_expires_at = ?, company_id = ? WHERE id = ?',
        )
        .run(hash(next), now() + REFRESH_LIFE, company?.id ?? null, session.id);
      return reply(session, next, company);
    },

    close(refreshToken: string): void {
      const row = byRefreshToken(refreshToken);
      if (row) end('id =', Number(row.id));
    },

    closeAll: (accountId: string) => end('account_id =', accountId),

    /** Also once its token has expired, as it may during a long upload. */
    stands: ({ id, accountId }: Session) => standing(id, accountId) !== undefined,

    /** The session behind an access token of the main interface. */
    byAccessToken(token: string): Session | undefined {
      const { sub, sid } = tokens.read(token) ?? {};
      return standing(sid, sub);
    },

    saasToken,

    /** The session and the company behind a token of the company interface. */
    bySaasToken(token: string): (Session & { company: Company }) | undefined {
      const { saas, sid, company: companyId } = tokens.read(token) ?? {};
      const session = standing(sid, saas);
      const company =
        session && companies.find(session.accountId, { companyId: String(companyId) });
      return session && company && { ...session, company };
    },
  };
}

const toSession = (row: Record<string, unknown>): Session => ({
  id: Number(row.id),
  accountId: String(row.account_id),
});

const newRefreshToken = () => randomBytes(32).toString('base64url');
const hash = (token: string) => createHash('sha256').update(token).digest('base64url');
