/** Keeps people from guessing a secret: so many tries in a while, unless one of them is right. */
import type { DatabaseSync } from 'node:sqlite';
import { Refusal } from '../replies';

interface Budget {
  /** Tells the budgets of one phone number or user apart. */
  secret: string;
  tries: number;
  /** Milliseconds, from the first try. */
  within: number;
  refusal: string;
}

export function limitGuesses(
  database: DatabaseSync,
  now: () => number,
  { secret, tries, within, refusal }: Budget,
) {
  database.exec(`
    CREATE TABLE IF NOT EXISTS guesses (
      secret TEXT NOT NULL,
      /** Whose tries they are, a user's id too. */
      phone TEXT NOT NULL,
      count INTEGER NOT NULL,
      expires_at INTEGER NOT NULL,
      PRIMARY KEY (secret, phone)
    )`);
  const forgetOld = database.prepare('DELETE FROM guesses WHERE expires_at <= ?');
  const forget = database.prepare('DELETE FROM guesses WHERE secret = ? AND phone = ?');
  const count = database.prepare(
    'INSERT INTO guesses VALUES (?, ?, 1, ?) ON CONFLICT DO UPDATE SET count = count + 1 RETURNING count',
  );

  return {
    /** Before the secret is compared: tries that come all at once must count too. */
    count(whose: string): void {
      forgetOld.run(now());
      const made = Number(count.get(secret, whose, now() + within)?.count);
      if (made > tries) throw new Refusal('000215', refusal);
    },
    forgive: (whose: string) => void forget.run(secret, whose),
  };
}
