import type { DatabaseSync } from 'node:sqlite';

const PER_MILLISECOND = 1_000_000n;
/** The smallest number of 19 digits. */
const FIRST = 10n ** 18n;
/** Written ahead, so that a restart never hands out an id again, whatever the clock does. */
const RESERVE = 60_000n * PER_MILLISECOND;

/** Rising decimal texts of 19 digits, taken from the clock. */
export function idSource(database: DatabaseSync, now: () => number): () => string {
  database.exec('CREATE TABLE IF NOT EXISTS id_reserve (up_to TEXT NOT NULL)');
  const stored = database.prepare('SELECT up_to FROM id_reserve').get();
  if (!stored) database.exec(`INSERT INTO id_reserve VALUES ('${FIRST}')`);
  const reserve = database.prepare('UPDATE id_reserve SET up_to = ?');

  let last = stored ? BigInt(String(stored.up_to)) : FIRST;
  let reserved = last;
  return () => {
    const fromClock = BigInt(Math.trunc(now())) * PER_MILLISECOND;
    last = fromClock > last ? fromClock : last + 1n;
    if (last > reserved) {
      reserved = last + RESERVE;
      reserve.run(String(reserved));
    }
    return String(last);
  };
}
