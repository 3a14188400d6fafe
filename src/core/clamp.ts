/** The value, or the bound that it lies beyond. Where the bounds cross, the lower one holds. */
export const clamp = (value: number, least: number, most: number) =>
  Math.max(least, Math.min(value, most));
