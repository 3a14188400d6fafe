/** More than any line has room for. */
export const LONGEST_LINE = 500;

/** As much as could show in so many lines. */
export function startOf(text: string, lines = 1): string {
  const most = lines * LONGEST_LINE;
  return text.length > most ? `${cutTo(text, most)}…` : text;
}

/** Ends neither within a character nor within the code of an emoji. */
export const cutTo = (text: string, length: number): string =>
  text.length > length ? text.slice(0, length).replace(BROKEN_END, '') : text;

/** Laid out at once. Some characters cost a phone a thousand times as much as others. */
export const PORTION = 4000;

/**
 * The whole text in pieces of that size at most, and mostly of whole lines. No piece ends within a
 * character, or between two zero-width spaces, which hold an emoji.
 */
export function portionsOf(text: string): string[] {
  const portions: string[] = [];
  let start = 0;
  while (text.length - start > PORTION) {
    const piece = text.slice(start, start + PORTION);
    const lines = piece.lastIndexOf('\n') + 1;
    const whole = piece.replace(BROKEN_END, '');
    const length = lines > PORTION / 2 ? lines : whole.length;
    portions.push(piece.slice(0, length));
    start += length;
  }
  return [...portions, text.slice(start)];
}

const BROKEN_END = /(\u200b\[[^\u200b]{0,100}|(?<!\])\u200b|[\ud800-\udbff])$/;
