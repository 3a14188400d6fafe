/**
 * How many times as long a text of twice the length takes: 2 where each character is looked at once,
 * 4 and more where somebody could hold up the app with a long one.
 */
export function growth(piece: string, length: number, run: (text: string) => void): number {
  const time = (text: string) => {
    const start = performance.now();
    run(text);
    return performance.now() - start;
  };
  const best = (count: number) => {
    const text = piece.repeat(count / piece.length);
    return Math.min(time(text), time(text), time(text));
  };
  // What takes less than a millisecond can't be compared, and harms nobody.
  return best(2 * length) / Math.max(1, best(length));
}
