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
