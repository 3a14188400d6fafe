/** A phone's touches don't say that they are the second of two. */
export function ignoreSecondClick(): void {}
