/** What a document can hold. Whoever writes one asks here: it must be read back everywhere. */
import { asFields, asList, asNumber } from '../../core/read';

/** Of the request that saves it, in bytes. */
export const LARGEST_DOCUMENT = 20 * 1024 * 1024;
export const TOO_LARGE = '文档过大';

/** Objects and lists within each other. Whatever walks a document may recurse this far. */
const DEEPEST = 200;
/** As in HTML. The editor lays out each column and row that a cell spans: millions would freeze it. */
const WIDEST = 1000;
/** It makes rows equally long, so one wide cell above many short rows asks for as many cells. */
const MOST_GAPS = 10_000;

/** What breaks a limit, in words. A part of a document names its own depth. */
export function limitBrokenBy(part: unknown, depth = 0): string | undefined {
  if (isTooDeep(part, depth)) return '内容嵌套层级过多';
  return tableLimitBrokenBy(part);
}

export function isTooDeep(value: unknown, depth = 0): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return depth > DEEPEST || Object.values(value).some(inner => isTooDeep(inner, depth + 1));
}

function tableLimitBrokenBy(value: unknown): string | undefined {
  const node = asFields(value);
  const children = asList(node.content);
  const widths = node.type === 'table' ? widthsOf(children) : [];
  const width = widths.reduce((widest, one) => Math.max(widest, one), 0);
  if ([width, spanOf(node, 'colspan'), spanOf(node, 'rowspan')].some(span => span > WIDEST)) {
    return `表格的列数或跨度超过 ${WIDEST}`;
  }
  const gaps = widths.reduce((sum, one) => sum + width - one, 0);
  if (gaps > MOST_GAPS) return '表格各行的列数相差过大';
  for (const child of children) {
    const broken = tableLimitBrokenBy(child);
    if (broken) return broken;
  }
}

/** The columns that each row takes up, with the cells that reach into it from above. */
function widthsOf(rows: readonly unknown[]): number[] {
  const ending = new Map<number, number>();
  let width = 0;
  return rows.map((row, index) => {
    width -= ending.get(index) ?? 0;
    for (const cell of asList(asFields(row).content)) {
      const columns = spanOf(cell, 'colspan');
      const end = index + spanOf(cell, 'rowspan');
      ending.set(end, (ending.get(end) ?? 0) + columns);
      width += columns;
    }
    return width;
  });
}

/** At least 1, whatever other programs write. */
export const asSpan = (value: unknown) => Math.max(Math.trunc(asNumber(value) ?? 1), 1);

const spanOf = (cell: unknown, name: 'colspan' | 'rowspan') =>
  asSpan(asFields(asFields(cell).attrs)[name]);
