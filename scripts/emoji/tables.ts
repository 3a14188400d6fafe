/**
 * Writes what is committed of the emoji in src/media/emoji/keys.json: their groups and Chinese
 * names, and the few pictures that the picture package lacks. Only needed when that list changes,
 * so its 180 MB of sources are not installed with the rest:
 *
 *   npm install --no-save emojibase-data fluentui-emoji && npx tsx scripts/emoji/tables.ts
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import keys from '../../src/media/emoji/keys.json';

const PACKAGES = join(__dirname, '../../node_modules');

/** By the numbers that Unicode gives them; 2 holds only parts of emoji. */
const GROUPS = {
  0: 'Smileys & Emotion',
  1: 'People & Body',
  3: 'Animals & Nature',
  4: 'Food & Drink',
  5: 'Travel & Places',
  6: 'Activities',
  7: 'Objects',
  8: 'Symbols',
  9: 'Flags',
};

/** Newer than the picture package, by the names of their drawings. */
const DRAWN = {
  '1f344_200d_1f7eb': 'brown-mushroom',
  '1f34b_200d_1f7e9': 'lime',
  '1f426_200d_1f525': 'phoenix-bird',
  '1f642_200d_2194_fe0f': 'head-shaking-horizontally',
  '1f642_200d_2195_fe0f': 'head-shaking-vertically',
  '26d3_fe0f_200d_1f4a5': 'broken-chain',
};

function writeGroups(): void {
  const known: { hexcode: string; label: string; group: number; order: number }[] = JSON.parse(
    readFileSync(join(PACKAGES, 'emojibase-data/zh/compact.json'), 'utf8'),
  );
  // Sources don't agree on where the variation selector stands.
  const bare = (key: string) => key.toLowerCase().replaceAll('-', '_').replaceAll('_fe0f', '');
  const emoji = keys
    .map(key => {
      const found = known.find(({ hexcode }) => bare(hexcode) === bare(key));
      if (!found) throw new Error(`Nothing is known of the emoji ${key}`);
      return { key, ...found };
    })
    .sort((one, other) => one.order - other.order);
  const groups = Object.entries(GROUPS).map(([number, name]) => [
    name,
    emoji.filter(({ group }) => group === Number(number)).map(({ key, label }) => [key, label]),
  ]);
  const file = join(__dirname, '../../src/chat/emoji/groups.json');
  writeFileSync(file, JSON.stringify(Object.fromEntries(groups)));
}

writeGroups();
for (const [key, name] of Object.entries(DRAWN)) {
  sharp(join(PACKAGES, `fluentui-emoji/icons/modern/${name}.svg`), { density: 576 })
    .resize(256)
    .toFile(join(__dirname, `pictures/${key}.webp`));
}
