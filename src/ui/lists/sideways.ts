/**
 * For whatever scrolls sideways. A tap on an iPhone's clock scrolls a page up only where nothing else
 * in sight would answer to it.
 */
export const sideways = { horizontal: true, scrollsToTop: false } as const;

/** The same without a scroll bar: most mice have only the one wheel. */
export const sidewaysStrip = {
  ...sideways,
  showsHorizontalScrollIndicator: false,
  onWheel(event: { currentTarget: { scrollLeft: number }; deltaY: number }) {
    event.currentTarget.scrollLeft += event.deltaY;
  },
} as const;
