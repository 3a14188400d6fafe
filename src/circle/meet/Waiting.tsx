/** What moves while nobody has been found. */
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { toMinutesAndSeconds } from '../../core/time/calendar';
import { AppText } from '../../ui';
import { immersiveColors, typography } from '../../ui/theme/theme';
import { swell, useLoop } from '../loop';

export function PulsingRing() {
  const loop = useLoop(2800);
  const pulse = { opacity: swell(loop, 0.6, 1), transform: [{ scale: swell(loop, 0.92, 1.08) }] };
  return <Animated.View style={[styles.ring, pulse]} />;
}

/** A light sweeps over its characters. */
export function ScanningTitle({ text }: { text: string }) {
  const loop = useLoop(150 * text.length);
  const step = 1 / (text.length + 2);
  const letters = [...text].map((letter, at) => ({ letter, peak: (at + 1) * step }));
  return (
    <View accessible role="heading" accessibilityLabel={text} style={styles.title}>
      {letters.map(({ letter, peak }) => (
        <Animated.Text
          key={peak}
          style={[
            styles.letter,
            { opacity: swell(loop, 0.5, 1, [Math.max(0, peak - 1.6 * step), peak + 1.6 * step]) },
          ]}
        >
          {letter}
        </Animated.Text>
      ))}
    </View>
  );
}

export function TimeWaited() {
  const [seconds, setSeconds] = useState(0);
  useEffect(() => {
    // By the clock: timers rest while the app is in the background.
    const since = Date.now();
    const timer = setInterval(() => setSeconds(Math.round((Date.now() - since) / 1000)), 1000);
    return () => clearInterval(timer);
  }, []);
  return <AppText style={styles.time}>已等待 {toMinutesAndSeconds(seconds)}</AppText>;
}

const styles = StyleSheet.create({
  ring: {
    width: 100,
    height: 100,
    // Level with the avatar beside it, which is smaller.
    margin: -4,
    borderRadius: 50,
    borderWidth: 2,
    borderColor: immersiveColors.text,
  },
  title: { flexDirection: 'row' },
  letter: { ...typography.title1, color: immersiveColors.text },
  time: { color: immersiveColors.text, fontVariant: ['tabular-nums'] },
});
