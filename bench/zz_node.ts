import { registerHooks } from 'node:module';
import { mkdtempSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
const folder = mkdtempSync('/tmp/bench-');
process.env.SQLITE_TEST_FOLDER = folder;
const double = pathToFileURL(join(process.cwd(), 'test/doubles/expo-sqlite.ts')).href;
registerHooks({ resolve: (s, c, next) => next(s === 'expo-sqlite' ? double : s, c) });
import('./zz_work').then(async m => { console.log(await m.result()); rmSync(folder, { recursive: true }); });
