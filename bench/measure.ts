/** A figure beside the limit that was taken in the same run: machines are noisy, their ratio is not. */
export interface Measure {
  what: string;
  value: number;
  /** What the machine can do at best, in the same unit. */
  limit: number;
  unit: string;
  /** Part of the limit, or, for times, a multiple of it. */
  atLeast?: number;
  atMost?: number;
}

export const median = (values: readonly number[]): number =>
  [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;

/** Milliseconds. */
export async function timeOf(run: () => unknown): Promise<number> {
  const start = performance.now();
  await run();
  return performance.now() - start;
}

/** Measures both in turn, since a busy machine must meet them alike. The median of each. */
export async function inTurn(
  rounds: number,
  { value, limit }: Record<'value' | 'limit', () => Promise<number>>,
): Promise<Pick<Measure, 'value' | 'limit'>> {
  const [values, limits]: [number[], number[]] = [[], []];
  for (let round = 0; round < rounds; round += 1) {
    values.push(await value());
    limits.push(await limit());
  }
  return { value: median(values), limit: median(limits) };
}
