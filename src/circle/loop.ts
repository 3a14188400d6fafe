/** Movements that go on for as long as something is waited for. */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { ENDLESS } from '../ui/endless';

/** Runs from 0 to 1 again and again. It rests while another screen covers this one. */
export function useLoop(duration: number): Animated.Value {
  const [loop] = useState(() => new Animated.Value(0));
  useFocusEffect(
    useCallback(() => {
      const once = { toValue: 1, duration, easing: Easing.linear, ...ENDLESS };
      const animation = Animated.loop(Animated.timing(loop, once));
      loop.setValue(0);
      animation.start();
      return () => animation.stop();
    }, [loop, duration]),
  );
  return loop;
}

/** The drawing thread knows no curves, so one is given to it as points. */
const STEPS = Array.from({ length: 17 }, (_, step) => step / 16);

/** Softly from `low` to `high` and back, within the part of the loop between `start` and `end`. */
export const swell = (loop: Animated.Value, low: number, high: number, [start, end] = [0, 1]) =>
  loop.interpolate({
    inputRange: STEPS.map(step => start + step * (end - start)),
    outputRange: STEPS.map(step => low + (high - low) * Math.sin(step * Math.PI) ** 2),
    extrapolate: 'clamp',
  });
