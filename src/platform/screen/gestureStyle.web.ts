import type { ViewStyle } from 'react-native';

/** For a view that takes sideways gestures inside a list: the browser goes on scrolling up and down. */
export const sidewaysGestures = { touchAction: 'pan-y' } as ViewStyle;

/** For a view that takes gestures in every direction: the browser scrolls nothing there. */
export const allGestures = { touchAction: 'none' } as ViewStyle;

/** For a column that comes to rest with a row in its middle, and for its rows. */
export const snapping = {
  column: { scrollSnapType: 'y mandatory' } as ViewStyle,
  row: { scrollSnapAlign: 'center' } as ViewStyle,
};
