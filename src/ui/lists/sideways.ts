/**
 * For whatever scrolls sideways. A tap on an iPhone's clock scrolls a page up only where nothing else
 * in sight would answer to it.
 */
export const sideways = { horizontal: true, scrollsToTop: false } as const;
