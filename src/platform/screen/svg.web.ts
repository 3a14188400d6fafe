/** A browser draws SVG by itself; the phone's library would make every first visit wait longer. */
import { type ComponentProps, createElement } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import type * as library from 'react-native-svg';

interface Renamed {
  testID?: string;
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
}

const element =
  <Props extends object>(tag: string) =>
  ({ testID, accessibilityLabel, style, ...attributes }: Omit<Props, keyof Renamed> & Renamed) =>
    createElement(tag, {
      ...attributes,
      'data-testid': testID,
      'aria-label': accessibilityLabel,
      style: StyleSheet.flatten(style),
    });

const svg = element<ComponentProps<typeof library.Svg>>('svg');
/** As on a phone, it keeps its size beside a long text. */
export const Svg = ({ style, ...props }: Parameters<typeof svg>[0]) =>
  svg({ ...props, style: [{ flexShrink: 0 }, style] });
export const G = element<ComponentProps<typeof library.G>>('g');
export const Path = element<ComponentProps<typeof library.Path>>('path');
export const Rect = element<ComponentProps<typeof library.Rect>>('rect');
export const Circle = element<ComponentProps<typeof library.Circle>>('circle');
export const Defs = element<ComponentProps<typeof library.Defs>>('defs');
export const LinearGradient =
  element<ComponentProps<typeof library.LinearGradient>>('linearGradient');
export const Stop = element<ComponentProps<typeof library.Stop>>('stop');
