/** Where files are kept: beside the database, or only while the service runs when that is in memory. */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';

export function createDirectories(databaseFile: string | undefined) {
  let temporary: string | undefined;

  function root(): string {
    if (databaseFile) return resolve(`${databaseFile}-files`);
    temporary ??= mkdtempSync(join(tmpdir(), 'service-files-'));
    return temporary;
  }

  return {
    named(name: string): string {
      const directory = join(root(), name);
      mkdirSync(directory, { recursive: true });
      return directory;
    },
    close(): void {
      if (temporary) rmSync(temporary, { recursive: true, force: true });
    },
  };
}
