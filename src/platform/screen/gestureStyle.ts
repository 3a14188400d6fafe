import type { ViewStyle } from 'react-native';

/** For a view that takes sideways gestures inside a list: phones need nothing. */
export const sidewaysGestures: ViewStyle = {};

/** For a view that takes gestures in every direction. */
export const allGestures: ViewStyle = {};

/** For a column that comes to rest with a row in its middle, and for its rows: phones have `snapToOffsets`. */
export const snapping: { column: ViewStyle; row: ViewStyle } = { column: {}, row: {} };
