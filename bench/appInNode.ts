/**
 * The app's own code in plain Node: the browser's halves of `platform/` with Node's database and
 * sockets. Import this first, and whatever uses the app with `await import(…)` after it.
 */
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { registerHooks } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

const folder = mkdtempSync(join(tmpdir(), 'bench-'));
process.env.SQLITE_TEST_FOLDER = folder;
process.on('exit', () => rmSync(folder, { recursive: true, force: true }));

const fileUrl = (path: string) => pathToFileURL(join(process.cwd(), path)).href;

registerHooks({
  resolve(specifier, context, next) {
    if (specifier === 'expo-sqlite' || specifier === 'expo-secure-store')
      return next(fileUrl(`test/doubles/${specifier}.ts`), context);
    if (specifier === 'react-native') return next('react-native-web', context);
    if (specifier.endsWith('/notificationSounds'))
      return next(fileUrl('bench/silence.ts'), context);
    // Also for its neighbours.
    if (specifier === './files' && context.parentURL?.includes('/src/platform/storage/'))
      return next('./files.web', context);
    const [, name] = /\/platform\/(\w+\/\w+)$/.exec(specifier) ?? [];
    if (name === 'network/tcp') return next(fileUrl('bench/nodeTcp.ts'), context);
    // The browser's half needs IndexedDB.
    if (name === 'storage/secureStore') return next(specifier, context);
    if (name && existsSync(`src/platform/${name}.web.ts`)) return next(`${specifier}.web`, context);
    return next(specifier, context);
  },
});

const stored = new Map<string, string>();
Object.assign(globalThis, {
  __SETTINGS__: {},
  localStorage: {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  },
});
