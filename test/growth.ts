/**
 * How the time of a text grows with its length: 1 where each character is looked at once, 2 where twice
 * the length takes four times as long, and somebody could hold up the app with a long one.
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
  // What takes less than a millisecond can't be compared, and harms nobody. With a text much longer, a
  // busy machine doesn't look like a slow pattern.
  const times = 8;
  return Math.log(best(length) / Math.max(1, best(length / times))) / Math.log(times);
}
