/**
 * Writes how Chinese characters are read, `npx tsx scripts/pinyin.ts`, for src/people/pinyin.ts.
 * The library knows whole dictionaries, too much to be bundled for the order of a friend list.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { pinyin } from 'pinyin-pro';

const FILE = join(__dirname, '../src/people/pinyin.json');
const [FIRST, LAST] = [0x4e00, 0x9fff];

/** Two characters that are one family name and read differently as such. */
const LONG_SURNAMES = ['尉迟', '万俟', '长孙', '澹台', '单于', '乐正', '子车', '宰父'];

const characters = Array.from({ length: LAST - FIRST + 1 }, (_, index) =>
  String.fromCharCode(FIRST + index),
);

/** "v" stands for "ü", as on a keyboard. */
const read = (text: string, mode: 'normal' | 'surname') => {
  const reading = pinyin(text, { mode, toneType: 'none', v: true, separator: '' });
  return reading === text ? '' : reading;
};

const surnames = [...LONG_SURNAMES, ...characters].flatMap(name => {
  const reading = read(name, 'surname');
  const usual = [...name].map(character => read(character, 'normal')).join('');
  return reading === usual ? [] : [[name, reading]];
});

writeFileSync(
  FILE,
  `${JSON.stringify(
    {
      readings: characters.map(character => read(character, 'normal')).join(' '),
      surnames: Object.fromEntries(surnames),
    },
    null,
    2,
  )}\n`,
);
