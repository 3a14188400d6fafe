import type { DatabaseSync } from 'node:sqlite';

export interface Changes {
  /** Stores everything that `change` writes, or nothing when it throws. */
  run<T>(change: () => T): T;
  /** Runs once the current change is stored; never when it fails. */
  afterwards(tell: () => void): void;
}

/** Phones hear of a change only once it is stored. */
export function createChanges(database: DatabaseSync): Changes {
  const begin = database.prepare('BEGIN IMMEDIATE');
  const commit = database.prepare('COMMIT');
  const rollback = database.prepare('ROLLBACK');
  let waiting: (() => void)[] | undefined;

  function store<T>(change: () => T): T {
    begin.run();
    try {
      const result = change();
      commit.run();
      return result;
    } catch (error) {
      // On a full disk SQLite has already done so.
      if (database.isTransaction) rollback.run();
      throw error;
    } finally {
      waiting = undefined;
    }
  }

  return {
    run(change) {
      // Part of a larger change, of this side or of whoever else uses the database.
      if (database.isTransaction) return change();
      const tellings: (() => void)[] = [];
      waiting = tellings;
      const result = store(change);
      for (const tell of tellings) tell();
      return result;
    },
    afterwards(tell) {
      if (waiting) waiting.push(tell);
      else tell();
    },
  };
}
