/**
 * Adds icons of the Material Design set to those that the app can draw, by their names:
 * `npx tsx scripts/icons.ts arrow-left magnify`. The set itself is too large to be bundled.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import * as set from '@mdi/js';
import firstGlyphs from '../src/ui/icons/firstGlyphs.json';

const FILE = join(__dirname, '../src/ui/icons/glyphs.json');

const paths: Record<string, string> = set;
const glyphs: Record<string, string> = JSON.parse(readFileSync(FILE, 'utf8'));

for (const name of process.argv.slice(2)) {
  const path = paths[`mdi-${name}`.replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase())];
  if (!path) throw new Error(`the set has no icon "${name}"`);
  if (!(name in firstGlyphs)) glyphs[name] = path;
}

const sorted = Object.fromEntries(Object.entries(glyphs).sort(([a], [b]) => (a < b ? -1 : 1)));
writeFileSync(FILE, `${JSON.stringify(sorted, null, 2)}\n`);
