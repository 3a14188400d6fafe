/** A phone tells one tap from the next only. */
export function ignoreSecondClick(): void {}
