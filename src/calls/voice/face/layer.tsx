/**
 * The face is still drawings in views that move. So a phone animates it on its drawing thread, and
 * JavaScript is left to the sound.
 */
import { type ComponentProps, type ReactNode, useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet } from 'react-native';
import { Svg } from '../../../platform/screen/svg';
import { ENDLESS } from '../../../ui/endless';

/** The space in which it is drawn. A `unit` is the points for one of its steps. */
export const WIDTH = 200;
export const HEIGHT = 160;
export const EYES = { xs: [65, 135], y: 80, radius: 18 } as const;

export type Motion = ComponentProps<typeof Animated.View>['style'];

export function Layer({ motion, children }: { motion?: Motion; children: ReactNode }) {
  return (
    <Animated.View style={[StyleSheet.absoluteFill, motion]}>
      <Svg width="100%" height="100%" viewBox={`0 0 ${WIDTH} ${HEIGHT}`}>
        {children}
      </Svg>
    </Animated.View>
  );
}

export const useValue = (atRest: number) => useState(() => new Animated.Value(atRest))[0];

/** Runs from 0 to 1 in so many milliseconds, then back or anew, over and over. Without them it rests. */
export function useCycle(duration: number | undefined, then: 'back' | 'anew'): Animated.Value {
  const value = useValue(0);
  useEffect(() => {
    if (!duration) return;
    const easing = Easing.inOut(Easing.sin);
    const to = (toValue: number) =>
      Animated.timing(value, { toValue, duration, easing, ...ENDLESS });
    const loop = Animated.loop(then === 'back' ? Animated.sequence([to(1), to(0)]) : to(1));
    loop.start();
    return () => loop.stop();
  }, [value, duration, then]);
  return value;
}

/** Passes the stops at even distances while the value runs from 0 to 1. */
export const through = (value: Animated.Value, stops: readonly number[], unit = 1) =>
  value.interpolate({
    inputRange: stops.map((_, index) => index / (stops.length - 1)),
    outputRange: stops.map(stop => stop * unit),
  });
