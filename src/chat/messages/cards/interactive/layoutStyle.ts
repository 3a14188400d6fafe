/** The distances and alignments that a card asks for, as styles. */
import type { ViewStyle } from 'react-native';
import type { Layout, Spacing } from './model';

export function layoutStyle({ isRow, horizontal, vertical, ...spacing }: Layout): ViewStyle {
  return {
    flexDirection: isRow ? 'row' : 'column',
    justifyContent: isRow ? horizontal : vertical,
    alignItems: isRow ? (vertical ?? 'flex-start') : horizontal,
    ...boxStyle(spacing),
  };
}

export function boxStyle({ padding, margin }: Spacing): ViewStyle {
  return {
    ...(padding && {
      paddingTop: Math.max(0, padding[0]),
      paddingRight: Math.max(0, padding[1]),
      paddingBottom: Math.max(0, padding[2]),
      paddingLeft: Math.max(0, padding[3]),
    }),
    ...(margin && {
      marginTop: margin[0],
      marginRight: margin[1],
      marginBottom: margin[2],
      marginLeft: margin[3],
    }),
  };
}
