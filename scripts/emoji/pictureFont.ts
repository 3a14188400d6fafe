/** A TrueType font whose letters are pictures: with it a browser's plain text field shows emoji. */
import { EMOJI_FONT } from '../../src/platform/input/emojiField.types';

/** Firefox draws pictures only as SVG, all others as they are. */
export type PictureTable = 'sbix' | 'SVG ';

/** Picture i, a PNG of 64 pixels, is drawn for the i-th character of each of the font's ranges. */
export function pictureFont(pictures: readonly Buffer[], table: PictureTable): Buffer {
  const drawings = table === 'sbix' ? asTheyAre(pictures) : asSvg(pictures);
  // In the order of their tags.
  const tables = Object.entries({ ...tablesFor(pictures.length), [table]: drawings }).sort(
    ([one], [other]) => (one < other ? -1 : 1),
  );
  const padded = tables.map(([, table]) => join(table, zeros(-table.length & 3)));
  const startOf = (place: number) =>
    padded.slice(0, place).reduce((at, { length }) => at + length, 12 + 16 * tables.length);
  const directory = tables.map(([tag, { length }], place) =>
    join(Buffer.from(tag), u32(0, startOf(place), length)),
  );
  return join(u32(VERSION_1), u16(tables.length, 128, 3, 48), ...directory, ...padded);
}

const VERSION_1 = 0x10000;
/** In thousandths of the font's size. */
const [WIDTH, ASCENT, DESCENT] = [1200, 960, 240];

function asTheyAre(pictures: readonly Buffer[]): Buffer {
  const glyphs = [zeros(0), ...pictures.map(png => join(u16(0, -12), Buffer.from('png '), png))];
  let end = 8 + 4 * glyphs.length;
  const bounds = u32(end, ...glyphs.map(({ length }) => (end += length)));
  return join(u16(1, 1), u32(1, 12), u16(54, 72), bounds, ...glyphs);
}

/** A document for each, as large and as high as the other table draws it. */
function asSvg(pictures: readonly Buffer[]): Buffer {
  const documents = pictures.map((png, at) =>
    Buffer.from(
      `<svg xmlns="http://www.w3.org/2000/svg"><g id="glyph${at + 1}"><image y="-963" width="1185" height="1185" href="data:image/png;base64,${png.toString('base64')}"/></g></svg>`,
    ),
  );
  let start = 2 + 12 * documents.length;
  const entries = documents.map(({ length }, at) => {
    const entry = join(u16(at + 1, at + 1), u32(start, length));
    start += length;
    return entry;
  });
  return join(u16(0), u32(10, 0), u16(documents.length), ...entries, ...documents);
}

/** All but "cmap" are the least that browsers accept. */
function tablesFor(pictures: number): Record<string, Buffer> {
  // Glyph 0 stands for a missing character.
  const count = pictures + 1;
  const ranges = [EMOJI_FONT.small, EMOJI_FONT.big].flatMap(at => [at, at + count - 2, 1]);
  const name = Buffer.from(EMOJI_FONT.family, 'utf16le').swap16();
  return {
    'OS/2': join(
      u16(4, WIDTH, 400, 5, 0),
      zeros(58),
      u16(800, -200, 0, ASCENT, DESCENT),
      zeros(18),
    ),
    cmap: join(u16(0, 1, 3, 10), u32(12), u16(12, 0), u32(40, 0, 2, ...ranges)),
    glyf: zeros(4),
    head: join(
      u32(VERSION_1, VERSION_1, 0, 0x5f0f3cf5),
      u16(3, 1000),
      zeros(16),
      u16(0, -DESCENT, WIDTH, ASCENT, 0, 8, 2, 0, 0),
    ),
    hhea: join(u32(VERSION_1), u16(ASCENT, -DESCENT, 0, WIDTH, 0, 0, WIDTH, 1), zeros(14), u16(1)),
    hmtx: join(u16(WIDTH), zeros(2 * count)),
    loca: zeros(2 * count + 2),
    maxp: join(u32(VERSION_1), u16(count), zeros(8), u16(2), zeros(16)),
    name: join(u16(0, 3, 42), ...[1, 4, 6].map(id => u16(3, 1, 0x409, id, name.length, 0)), name),
    post: join(u32(0x30000), zeros(28)),
  };
}

const u16 = (...values: number[]) => Buffer.from(values.flatMap(n => [(n >> 8) & 255, n & 255]));
const u32 = (...values: number[]) => u16(...values.flatMap(n => [n >>> 16, n & 0xffff]));
const zeros = (count: number) => Buffer.alloc(count);
const join = (...parts: Buffer[]) => Buffer.concat(parts);
