/** An installed app has all its files. */
export const keepWholeApp = (): (() => void) => () => {};
