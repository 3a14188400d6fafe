/** What a document can hold. Whoever writes one asks here: it must be read back everywhere. */
import { asFields, asList, asNumber, isFields } from '../../core/read';

/** Of the request that saves it, in bytes. */
export const LARGEST_DOCUMENT = 20 * 1024 * 1024;
export const TOO_LARGE = '文档过大';

/** Objects and lists within each other. Whatever walks a document may recurse this far. */
const DEEPEST = 200;
/** As in HTML. The editor lays out each column and row that a cell spans: millions would freeze it. */
const WIDEST = 1000;

/** What breaks a limit, in words. A part of a document names its own depth. */
export function limitBrokenBy(part: unknown, depth = 0): string | undefined {
  if (isTooDeep(part, depth)) return '内容嵌套层级过多';
  return hasGiantTable(part) ? `表格的列数或跨度超过 ${WIDEST}` : undefined;
}

export function isTooDeep(value: unknown, depth = 0): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return depth > DEEPEST || Object.values(value).some(inner => isTooDeep(inner, depth + 1));
}

function hasGiantTable(value: unknown): boolean {
  if (!isFields(value)) return false;
  const children = asList(value.content);
  const width =
    value.type === 'tableRow'
      ? children.reduce<number>((sum, cell) => sum + spanOf(cell, 'colspan'), 0)
      : 0;
  const isGiant = [width, spanOf(value, 'colspan'), spanOf(value, 'rowspan')].some(
    span => span > WIDEST,
  );
  return isGiant || children.some(hasGiantTable);
}

const spanOf = (cell: unknown, name: 'colspan' | 'rowspan') =>
  asNumber(asFields(asFields(cell).attrs)[name]) ?? 1;
