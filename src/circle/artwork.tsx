/** The drawn grounds of this feature. They are pictures, and the same in both themes. */
import { type ReactNode, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Defs, LinearGradient, Path, Rect, Stop } from 'react-native-svg';

export type Gradient = readonly [from: string, to: string];

/** Fills its parent. What is drawn on it has 100 by 100 units, of which the middle shows. */
function Ground({ colors: [from, to], children }: { colors: Gradient; children: ReactNode }) {
  const id = useId().replace(/\W/g, '');
  return (
    <View aria-hidden style={StyleSheet.absoluteFill}>
      <Svg width="100%" height="100%" viewBox="0 0 100 100" preserveAspectRatio="xMidYMid slice">
        <Defs>
          <LinearGradient id={id} x1="0" y1="0" x2="1" y2="1">
            <Stop offset="0" stopColor={from} />
            <Stop offset="1" stopColor={to} />
          </LinearGradient>
        </Defs>
        <Rect width="100" height="100" fill={`url(#${id})`} />
        {children}
      </Svg>
    </View>
  );
}

export const Bubbles = ({ colors }: { colors: Gradient }) => (
  <Ground colors={colors}>
    <Circle cx="92" cy="72" r="34" fill="#FFFFFF" opacity="0.12" />
    <Circle cx="96" cy="78" r="20" fill="#FFFFFF" opacity="0.1" />
  </Ground>
);

const STARS = Array.from({ length: 70 }, (_, at) => ({
  cx: (at * 37.7) % 100,
  cy: (at * at * 7.3) % 82,
  r: 0.08 + (at % 3) * 0.05,
}));

export const NightSky = () => (
  <Ground colors={['#0B0F2E', '#43358A']}>
    {STARS.map(star => (
      <Circle key={star.cx} {...star} fill="#FFFFFF" opacity="0.6" />
    ))}
    <Path d="M0 90Q30 80 50 88T100 84V100H0z" fill="#1B1850" />
    <Path d="M0 98Q46 88 100 96V100H0z" fill="#0E0D30" />
  </Ground>
);
