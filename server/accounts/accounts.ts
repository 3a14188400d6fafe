/** The people who can sign in, and what the others see of them. */

import type { DatabaseSync } from 'node:sqlite';
import type { Account } from '../context';
import { hashPassword, isPassword } from './passwords';

interface NewAccount extends Partial<Omit<Account, 'id' | 'phone'>> {
  phone: string;
  nickname: string;
}

/** Everything that may change after registration. */
type AccountChanges = Partial<Omit<Account, 'id' | 'roleId'>>;

export type AccountStore = ReturnType<typeof createAccountStore>;

export function createAccountStore(database: DatabaseSync, nextId: () => string) {
  database.exec(`
    CREATE TABLE IF NOT EXISTS accounts (
      id TEXT PRIMARY KEY,
      phone TEXT UNIQUE,
      password TEXT,
      nickname TEXT NOT NULL,
      name TEXT NOT NULL,
      avatar TEXT NOT NULL,
      account TEXT UNIQUE,
      city TEXT NOT NULL,
      signature TEXT NOT NULL,
      role_id INTEGER NOT NULL
    )`);
  const listeners: ((account: Account, before: Account) => void)[] = [];
  const closeListeners: ((id: string) => void)[] = [];

  // Once: lists ask for each person whom they name.
  const findBy = (column: 'id' | 'phone' | 'account COLLATE NOCASE') => {
    const statement = database.prepare(`SELECT * FROM accounts WHERE ${column} = ?`);
    return (value: string): Account | undefined => {
      const row = statement.get(value);
      return row && toAccount(row);
    };
  };
  const byId = findBy('id');

  return {
    byId,
    byPhone: findBy('phone'),
    /** Nobody says which letters of such a name are capitals. */
    byAccount: findBy('account COLLATE NOCASE'),

    /** Strangers are found by what they gave you, the whole phone number or account name. */
    search: (keyword: string) =>
      database
        .prepare(
          `SELECT * FROM accounts
           WHERE phone = ?1 OR (account = ?1 COLLATE NOCASE AND phone IS NOT NULL)`,
        )
        .all(keyword)
        .map(toAccount),

    create(person: NewAccount): Account {
      const id = nextId();
      const { phone, nickname, name = nickname, avatar = '' } = person;
      const { account = '', city = '', signature = '', roleId = ORDINARY_USER } = person;
      database
        .prepare('INSERT INTO accounts VALUES (?, ?, NULL, ?, ?, ?, ?, ?, ?, ?)')
        .run(id, phone || null, nickname, name, avatar, account || null, city, signature, roleId);
      return { id, phone, nickname, name, avatar, account, city, signature, roleId };
    },

    change(id: string, changes: AccountChanges): void {
      const before = byId(id);
      if (!before) return;
      const after = { ...before, ...changes };
      database
        .prepare(
          `UPDATE accounts SET phone = ?, nickname = ?, name = ?, avatar = ?, account = ?, city = ?,
           signature = ? WHERE id = ?`,
        )
        .run(
          after.phone || null,
          after.nickname,
          after.name,
          after.avatar,
          after.account || null,
          after.city,
          after.signature,
          id,
        );
      for (const listener of listeners) listener(after, before);
    },

    onChange(listener: (account: Account, before: Account) => void): void {
      listeners.push(listener);
    },

    onClose(listener: (id: string) => void): void {
      closeListeners.push(listener);
    },

    /** Nickname and picture stay for the others' conversations; the phone number is free again. */
    close(id: string): void {
      for (const listener of closeListeners) listener(id);
      database
        .prepare(
          `UPDATE accounts SET phone = NULL, password = NULL, name = '', city = '', signature = ''
           WHERE id = ?`,
        )
        .run(id);
    },

    async setPassword(id: string, password: string): Promise<void> {
      const hash = await hashPassword(password);
      database.prepare('UPDATE accounts SET password = ? WHERE id = ?').run(hash, id);
    },

    async hasPassword(id: string, password: string): Promise<boolean> {
      const stored = () =>
        database.prepare('SELECT password FROM accounts WHERE id = ?').get(id)?.password;
      const hash = stored();
      // It may be replaced meanwhile, or the account closed.
      return typeof hash === 'string' && (await isPassword(password, hash)) && stored() === hash;
    },
  };
}

const ORDINARY_USER = 1;

const toAccount = (row: Record<string, unknown>): Account => ({
  id: String(row.id),
  phone: String(row.phone ?? ''),
  nickname: String(row.nickname),
  name: String(row.name),
  avatar: String(row.avatar),
  account: String(row.account ?? ''),
  city: String(row.city),
  signature: String(row.signature),
  roleId: Number(row.role_id),
});
