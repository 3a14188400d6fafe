/** User ids, conversation keys and decimal texts that may exceed 53 bits. */

/** The user id behind a login id: "10001-4" is user 10001 on an Android phone. */
export function extractPureUserId(id: string | number | null | undefined): string {
  return id === null || id === undefined ? '' : String(id).replace(/-\d+$/, '');
}

/** The key of a one-to-one conversation: both user ids, the smaller first. */
export function generateCombineId(one: string | number, other: string | number): string {
  const [a, b] = [String(one), String(other)];
  const inOrder = isDigits(a) && isDigits(b) ? compareDecimal(a, b) <= 0 : a <= b;
  return inOrder ? `${a}-${b}` : `${b}-${a}`;
}

/** The other of the two users in such a key, in whichever order they stand. */
export function peerIn(combineId: string, ownId: string): string {
  const [one = '', other = ''] = combineId.split('-');
  return one === ownId ? other : one;
}

/** Orders decimal texts of any length as numbers. */
export function compareDecimal(one: string, other: string): number {
  const [a, b] = [withoutLeadingZeros(one), withoutLeadingZeros(other)];
  if (a.length !== b.length) return a.length - b.length;
  return a === b ? 0 : a < b ? -1 : 1;
}

/** The same order in SQL, for ORDER BY. */
export const decimalOrder = (column: string, direction: 'ASC' | 'DESC') =>
  `LENGTH(${column}) ${direction}, ${column} ${direction}`;

const isDigits = (text: string) => /^\d+$/.test(text);
const withoutLeadingZeros = (text: string) => text.replace(/^0+(?=\d)/, '');
