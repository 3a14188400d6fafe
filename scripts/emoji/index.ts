/**
 * Makes public/emoji/: every emoji in two sizes, and the font for the browser's text field. Each
 * build runs this first; it does nothing while the list of emoji stays the same.
 */
import { existsSync, readFileSync } from 'node:fs';
import { copyFile, mkdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import keys from '../../src/media/emoji/keys.json';
import { EMOJI_FONT } from '../../src/platform/input/emojiField.types';
import { pictureFont } from './pictureFont';

const OUTPUT = join(__dirname, '../../public/emoji');
/** Written last, so that a run that was broken off is repeated. */
const MARK = join(OUTPUT, '.built-from');
const INPUTS = [EMOJI_FONT.svgFile, ...keys].join();
const PACKAGE = join(__dirname, '../../node_modules/@lobehub/fluent-emoji-3d/assets');

async function main(): Promise<void> {
  if (existsSync(MARK) && readFileSync(MARK, 'utf8') === INPUTS) return;
  await rm(OUTPUT, { recursive: true, force: true });
  for (const size of ['3d', '3d_64']) await mkdir(join(OUTPUT, size), { recursive: true });
  const { default: sharp } = await import('sharp');
  const letters = await Promise.all(
    keys.map(async key => {
      const source = sourceOf(key);
      await copyFile(source, join(OUTPUT, `3d/${key}.webp`));
      const small = () => sharp(source).resize(64);
      await small()
        .webp({ effort: 1 })
        .toFile(join(OUTPUT, `3d_64/${key}.webp`));
      return small().png({ palette: true, effort: 1 }).toBuffer();
    }),
  );
  await writeFile(join(OUTPUT, EMOJI_FONT.file), pictureFont(letters, 'sbix'));
  await writeFile(join(OUTPUT, EMOJI_FONT.svgFile), pictureFont(letters, 'SVG '));
  await writeFile(MARK, INPUTS);
}

function sourceOf(key: string): string {
  const own = join(__dirname, `pictures/${key}.webp`);
  return existsSync(own) ? own : join(PACKAGE, `${key.replaceAll('_', '-')}.webp`);
}

main();
