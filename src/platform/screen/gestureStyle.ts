import type { ViewStyle } from 'react-native';

/** For a view that takes sideways gestures inside a list: phones need nothing. */
export const sidewaysGestures: ViewStyle = {};

/** For a view that takes gestures in every direction. */
export const allGestures: ViewStyle = {};
