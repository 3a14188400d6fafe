/** Who works where. A company is one tenant of the company interface. */

import type { Company } from '../context';
import { shared } from '../feature';

/** Which company is meant, by either number. */
export interface CompanyChoice {
  companyId?: string | undefined;
  tenantId?: string | undefined;
}

export type Companies = ReturnType<typeof companiesOf>;

export const companiesOf = shared(({ database }) => {
  database.exec(`
    CREATE TABLE IF NOT EXISTS companies (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      name TEXT NOT NULL
    );
    CREATE TABLE IF NOT EXISTS company_members (
      company_id INTEGER NOT NULL,
      account_id TEXT NOT NULL,
      PRIMARY KEY (account_id, company_id)
    )`);

  /** The companies of an account, the one it joined first at the front. */
  const of = (accountId: string): Company[] =>
    database
      .prepare(
        `SELECT companies.* FROM company_members JOIN companies ON companies.id = company_id
         WHERE account_id = ? ORDER BY company_members.rowid`,
      )
      .all(accountId)
      .map(toCompany);

  return {
    of,

    /** The first of the account's companies that fits the choice. */
    find: (accountId: string, { companyId, tenantId }: CompanyChoice) =>
      of(accountId).find(
        company =>
          (!companyId || String(company.id) === companyId) &&
          (!tenantId || String(company.tenantId) === tenantId),
      ),

    memberIds: (companyId: number): string[] =>
      database
        .prepare('SELECT account_id FROM company_members WHERE company_id = ? ORDER BY rowid')
        .all(companyId)
        .map(row => String(row.account_id)),

    exist: () => database.prepare('SELECT 1 FROM companies').get() !== undefined,

    create(name: string): Company {
      const { lastInsertRowid } = database
        .prepare('INSERT INTO companies (name) VALUES (?)')
        .run(name);
      return toCompany({ id: lastInsertRowid, name });
    },

    join(companyId: number, accountId: string): void {
      database
        .prepare('INSERT OR IGNORE INTO company_members VALUES (?, ?)')
        .run(companyId, accountId);
    },
  };
});

/** Tenants have numbers of their own, so that a mix-up with the company's id shows. */
const toCompany = (row: Record<string, unknown>): Company => ({
  id: Number(row.id),
  tenantId: Number(row.id) + 1000,
  name: String(row.name),
});
