/** The round eyes, each of which changes its shape about its own centre. */
import { useEffect } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { nativeDriver } from '../../../platform/screen/nativeDriver';
import { immersiveColors } from '../../../ui/theme/theme';
import { EYES, type Motion, through, useCycle, useValue } from './layer';

const { xs, y, radius } = EYES;

/** They blink and look about. */
export function IdleEyes({ unit }: { unit: number }) {
  const [openness, glanceX, glanceY] = [useValue(1), useValue(0), useValue(0)];

  useEffect(() => {
    const blink = () =>
      Animated.sequence([spring(openness, 0, 60, 0), spring(openness, 1, 14, 12)]);
    const glance = () =>
      Animated.parallel([
        spring(glanceX, between(-15, 15) * unit, 6, 8),
        spring(glanceY, between(-10, 10) * unit, 6, 8),
      ]);
    const stops = [
      repeat(blink, between(3000, 8000), () => between(3000, 8000)),
      repeat(glance, 1500, () => between(2000, 5000)),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [openness, glanceX, glanceY, unit]);

  const scaleX = through(openness, [28 / radius, 1]);
  const scaleY = openness.interpolate({
    inputRange: [0, 1],
    outputRange: [2 / radius, 1],
    extrapolate: 'clamp',
  });
  const transform = [{ translateX: glanceX }, { translateY: glanceY }, { scaleX }, { scaleY }];
  return <RoundEyes unit={unit} motion={{ transform }} />;
}

export function TalkingEyes({ unit }: { unit: number }) {
  const scale = through(useCycle(1500, 'back'), [1, 19.5 / radius]);
  return <RoundEyes unit={unit} motion={{ transform: [{ scale }] }} />;
}

function RoundEyes({ unit, motion }: { unit: number; motion: Motion }) {
  const size = 2 * radius * unit;
  const shape = { top: (y - radius) * unit, width: size, height: size, borderRadius: size / 2 };
  return xs.map(x => (
    <Animated.View key={x} style={[styles.eye, shape, { left: (x - radius) * unit }, motion]} />
  ));
}

const between = (least: number, most: number) => least + Math.random() * (most - least);

const spring = (value: Animated.Value, toValue: number, speed: number, bounciness: number) =>
  Animated.spring(value, { toValue, speed, bounciness, useNativeDriver: nativeDriver });

/** Returns the function that stops it. */
function repeat(create: () => Animated.CompositeAnimation, first: number, pause: () => number) {
  let animation: Animated.CompositeAnimation | undefined;
  let timer = setTimeout(function run() {
    animation = create();
    animation.start();
    timer = setTimeout(run, pause());
  }, first);
  return () => {
    clearTimeout(timer);
    animation?.stop();
  };
}

const styles = StyleSheet.create({
  eye: { position: 'absolute', backgroundColor: immersiveColors.text },
});
