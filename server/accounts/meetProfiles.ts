/** Gender and birthday, which a person gives once and for good. */
import { shared } from '../feature';

export const meetProfilesOf = shared(({ database }) => {
  database.exec(`
    CREATE TABLE IF NOT EXISTS meet_profiles (
      account_id TEXT PRIMARY KEY,
      gender TEXT NOT NULL,
      birthday TEXT NOT NULL
    )`);
  const one = database.prepare('SELECT gender, birthday FROM meet_profiles WHERE account_id = ?');
  const insert = database.prepare('INSERT OR IGNORE INTO meet_profiles VALUES (?, ?, ?)');
  return {
    get: (accountId: string) => one.get(accountId),
    /** False, and nothing changes, when there is one already. */
    set: (accountId: string, gender: string, birthday: string) =>
      insert.run(accountId, gender, birthday).changes > 0,
  };
});
