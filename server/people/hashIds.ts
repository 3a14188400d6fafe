/** What stands for an id in a QR code. It is random: knowing the id does not give it. */
import { randomBytes } from 'node:crypto';
import { shared } from '../feature';

export const hashIdsOf = shared(({ database }) => {
  database.exec(
    'CREATE TABLE IF NOT EXISTS hash_ids (id TEXT PRIMARY KEY, hash_id TEXT UNIQUE NOT NULL)',
  );
  const add = database.prepare('INSERT OR IGNORE INTO hash_ids VALUES (?, ?)');
  const byId = database.prepare('SELECT hash_id FROM hash_ids WHERE id = ?');
  const byHashId = database.prepare('SELECT id FROM hash_ids WHERE hash_id = ?');

  return {
    of(id: string): string {
      add.run(id, randomBytes(12).toString('hex'));
      return String(byId.get(id)?.hash_id);
    },
    resolve(hashId: string): string | undefined {
      const row = byHashId.get(hashId);
      return row && String(row.id);
    },
  };
});
