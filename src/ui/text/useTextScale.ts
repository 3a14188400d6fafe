import { useWindowDimensions } from 'react-native';

/** How much larger than usual the phone's owner has made all text. */
export const useTextScale = () => Math.max(1, useWindowDimensions().fontScale);

/** Of a value at the end of a row. Larger text may need all of it, below the row's title. */
export const useValueWidth = () =>
  ({ maxWidth: `${Math.min(100, 65 * useTextScale())}%` }) as const;
