/**
 * Who works where, in which role. A company is one tenant and one organisation: those two share an
 * id, and the company's own differs, so that a mix-up shows.
 */

import type { Account, Company } from '../context';
import { shared } from '../feature';
import { collection } from '../records/collection';
import { Refusal } from '../replies';

export type Role = 'member' | 'admin' | 'owner';

export interface Member {
  /** Of the membership; `userId` is the account's. */
  id: string;
  tenantId: number;
  userId: string;
  /** What the company calls them, and their number there. */
  name: string;
  phone: string;
  departmentId: string | null;
  role: Role;
  /** They stay on the list, without any right. */
  hasResigned: boolean;
}

/** Time between leaving a company and being taken back. */
export interface Absence {
  from: number;
  until?: number;
}

/** Which company is meant, by either number. */
export interface CompanyChoice {
  companyId?: string | undefined;
  tenantId?: string | undefined;
}

/** As it comes in a request or stands in a record. */
type TenantId = string | number | undefined;

export type Companies = ReturnType<typeof companiesOf>;

const FIRST_TENANT = 1000;
const RANK: Record<Role, number> = { member: 0, admin: 1, owner: 2 };
const LACKING: Record<Role, string> = {
  member: '你不是该企业的成员',
  admin: '仅企业管理员可以进行此操作',
  owner: '仅企业创建者可以进行此操作',
};

export const companiesOf = shared(context => {
  const { database, nextId } = context;
  database.exec(`
    CREATE TABLE IF NOT EXISTS companies (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      name TEXT NOT NULL
    );
    CREATE TABLE IF NOT EXISTS members (
      id TEXT NOT NULL UNIQUE,
      tenant_id INTEGER NOT NULL,
      user_id TEXT NOT NULL,
      name TEXT NOT NULL,
      phone TEXT NOT NULL,
      department_id TEXT,
      role TEXT NOT NULL,
      has_resigned INTEGER NOT NULL,
      UNIQUE (user_id, tenant_id)
    )`);

  /** Who has left, also if they are back. */
  const leavers = collection<{ id: string; absences?: readonly Absence[] }>(
    database,
    'removed_members',
  );
  const absencesOf = (tenantId: TenantId, userId: string) =>
    leavers.get(`${tenantId}:${userId}`)?.absences ?? [];

  const sharedCompany = database.prepare(
    `SELECT 1 FROM members one JOIN members other USING (tenant_id)
     WHERE one.user_id = ? AND other.user_id = ?
       AND NOT one.has_resigned AND NOT other.has_resigned`,
  );

  const membersWhere = (condition: string, ...values: string[]): Member[] =>
    database
      .prepare(`SELECT * FROM members WHERE ${condition} ORDER BY rowid`)
      .all(...values)
      .map(toMember);

  function byTenant(tenantId: TenantId): Company | undefined {
    const row = database
      .prepare('SELECT * FROM companies WHERE id = ?')
      .get(Number(tenantId) - FIRST_TENANT);
    return row && toCompany(row);
  }

  /** Where the account works, the company it joined first at the front. */
  const of = (userId: string): Company[] =>
    membersWhere('user_id = ? AND NOT has_resigned', userId).flatMap(
      ({ tenantId }) => byTenant(tenantId) ?? [],
    );

  /** Also of somebody who has left. */
  const member = (tenantId: TenantId, userId: string): Member | undefined =>
    membersWhere('tenant_id = ? AND user_id = ?', String(tenantId), userId)[0];

  function save(member: Member): Member {
    const { id, tenantId, userId, name, phone, departmentId, role, hasResigned } = member;
    database
      .prepare(
        `INSERT INTO members VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8) ON CONFLICT (id) DO UPDATE
         SET name = ?4, phone = ?5, department_id = ?6, role = ?7, has_resigned = ?8`,
      )
      .run(id, tenantId, userId, name, phone, departmentId, role, Number(hasResigned));
    noteAbsence(member, hasResigned);
    return member;
  }

  function noteAbsence({ tenantId, userId }: Member, isAway: boolean): void {
    const absences = absencesOf(tenantId, userId);
    const open = absences.find(({ until }) => until === undefined);
    if (isAway === Boolean(open)) return;
    const now = context.now();
    leavers.put({
      id: `${tenantId}:${userId}`,
      absences: open
        ? absences.map(absence => (absence === open ? { ...open, until: now } : absence))
        : [...absences, { from: now }],
    });
  }

  /** Whoever is there already stays what they are; whoever has left begins anew. */
  function join(tenantId: number, account: Account, role: Role = 'member'): Member {
    const known = member(tenantId, account.id);
    if (known && !known.hasResigned) return known;
    return save({
      id: known?.id ?? nextId(),
      tenantId,
      userId: account.id,
      name: account.name || account.nickname,
      phone: account.phone,
      departmentId: null,
      role,
      hasResigned: false,
    });
  }

  return {
    of,
    byTenant,
    member,
    join,
    save,

    /** The first of the account's companies that fits the choice. */
    find: (userId: string, { companyId, tenantId }: CompanyChoice) =>
      of(userId).find(
        company =>
          (!companyId || String(company.id) === companyId) &&
          (!tenantId || String(company.tenantId) === tenantId),
      ),

    /** The tenant for requests that phones send with the id of an organisation or of a company. */
    tenantOf: (userId: string, eitherId: string | undefined): TenantId =>
      member(eitherId, userId)
        ? eitherId
        : of(userId).find(({ id }) => String(id) === eitherId)?.tenantId,

    /** In the order of joining, with those who have left. */
    members: (tenantId: TenantId) => membersWhere('tenant_id = ?', String(tenantId)),

    memberById: (id: string): Member | undefined => membersWhere('id = ?', id)[0],

    /** Refuses unless the account works there, in this role or a higher one. */
    require(userId: string, tenantId: TenantId, role: Role = 'member') {
      const [company, found] = [byTenant(tenantId), member(tenantId, userId)];
      if (!company || !found || found.hasResigned) throw new Refusal('000205', LACKING.member);
      if (RANK[found.role] < RANK[role]) throw new Refusal('000206', LACKING[role]);
      return { company, member: found };
    },

    areColleagues: (userId: string, other: string) =>
      sharedCompany.get(userId, other) !== undefined,

    worksThere: (tenantId: TenantId, userId: string) =>
      member(tenantId, userId)?.hasResigned === false,

    /** Also somebody who has left or was removed. */
    wasEverMember: (tenantId: TenantId, userId: string) =>
      Boolean(member(tenantId, userId) ?? leavers.get(`${tenantId}:${userId}`)),

    absencesOf,

    remove(member: Member): void {
      database.prepare('DELETE FROM members WHERE id = ?').run(member.id);
      noteAbsence(member, true);
    },

    /** Whoever has given no real name is called what they call themselves, until the company does. */
    followNickname({ id, name, nickname }: Account, before: Account): void {
      if (name || nickname === before.nickname) return;
      database
        .prepare('UPDATE members SET name = ? WHERE user_id = ? AND name = ?')
        .run(nickname, id, before.nickname);
    },

    rename({ id }: Company, name: string): void {
      database.prepare('UPDATE companies SET name = ? WHERE id = ?').run(name, id);
    },

    exist: () => database.prepare('SELECT 1 FROM companies').get() !== undefined,

    isNameTaken: (name: string) =>
      database.prepare('SELECT 1 FROM companies WHERE name = ?').get(name) !== undefined,

    create(name: string, owner: Account): Company {
      const { lastInsertRowid } = database
        .prepare('INSERT INTO companies (name) VALUES (?)')
        .run(name);
      const company = toCompany({ id: lastInsertRowid, name });
      join(company.tenantId, owner, 'owner');
      return company;
    },
  };
});

const toCompany = (row: Record<string, unknown>): Company => ({
  id: Number(row.id),
  tenantId: Number(row.id) + FIRST_TENANT,
  name: String(row.name),
});

const toMember = (row: Record<string, unknown>): Member => ({
  id: String(row.id),
  tenantId: Number(row.tenant_id),
  userId: String(row.user_id),
  name: String(row.name),
  phone: String(row.phone),
  departmentId: row.department_id === null ? null : String(row.department_id),
  role: row.role === 'owner' || row.role === 'admin' ? row.role : 'member',
  hasResigned: row.has_resigned === 1,
});
