/**
 * Checks that imports go down only. By where an import leads, not by how it is written: `../people`
 * is another folder for a screen than for the connection.
 */
import { globSync, readFileSync } from 'node:fs';
import { dirname, join, sep } from 'node:path';

/** From the ground up. Every other folder in `src/` is a feature, and `app/` stands above those. */
const FLOORS = ['platform', 'core', 'storage', 'auth', 'im', 'ui', 'people', 'media'];
const FEATURES = FLOORS.length;

/** The room offers what the other features have for it, and the assistant acts through them. */
const MAY_USE_FEATURES = ['chat', 'assistant'];

function floorOf(folder: string): number {
  if (folder === 'app') return FEATURES + 1;
  return FLOORS.includes(folder) ? FLOORS.indexOf(folder) : FEATURES;
}

function mayImport(from: string, to: string): boolean {
  if (from === to || to === 'assets' || floorOf(to) < floorOf(from)) return true;
  const rank = (folder: string) => MAY_USE_FEATURES.indexOf(folder);
  return floorOf(to) === floorOf(from) && rank(from) > rank(to);
}

const SPECIFIER = /(?:from |import\(?|require\() ?'(\.[^']*)'/g;

for (const file of globSync('src/**/*.{ts,tsx}')) {
  const [, from = ''] = file.split(sep);
  for (const [, specifier = ''] of readFileSync(file, 'utf8').matchAll(SPECIFIER)) {
    const [root, to = ''] = join(dirname(file), specifier).split(sep);
    if (root !== 'src' || mayImport(from, to)) continue;
    console.log(`${file}: ${from}/ may not import ${to}/ ('${specifier}')`);
    process.exitCode = 1;
  }
}
