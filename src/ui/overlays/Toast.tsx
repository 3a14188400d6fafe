import { useEffect, useEffectEvent, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { nativeDriver } from '../../platform/screen/nativeDriver';
import { Said } from '../accessibility';
import { AppText } from '../text/AppText';
import { type AppTheme, motion, useThemedStyles } from '../theme/theme';

interface ToastProps {
  visible: boolean;
  message: string;
  /** Milliseconds between fading in and fading out. */
  duration?: number;
  /** Called once when a toast has run its time: turn `visible` off here. */
  onHide(): void;
}

export function Toast({ visible, message, duration = 1500, onHide }: ToastProps) {
  const styles = useThemedStyles(createStyles);
  const [opacity] = useState(() => new Animated.Value(0));
  const hide = useEffectEvent(onHide);

  useEffect(() => {
    if (!visible) return;
    const fade = (toValue: number, time: number) =>
      Animated.timing(opacity, { toValue, duration: time, useNativeDriver: nativeDriver });
    const cycle = Animated.sequence([
      fade(1, motion.normal),
      Animated.delay(duration),
      fade(0, motion.slow),
    ]);
    cycle.start(({ finished }) => {
      if (finished) hide();
    });
    return () => {
      cycle.stop();
      opacity.setValue(0);
    };
  }, [visible, duration, opacity]);

  if (!visible) return null;
  return (
    <View pointerEvents="none" role="alert" aria-live="polite" style={styles.layer}>
      <Animated.View style={[styles.bubble, { opacity }]}>
        <AppText variant="subhead" tone="inverse" style={styles.message}>
          {message}
        </AppText>
      </Animated.View>
      <Said words={message} />
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    layer: {
      position: 'absolute',
      top: '40%',
      left: 0,
      right: 0,
      zIndex: 9999,
      alignItems: 'center',
      paddingHorizontal: spacing.space6,
    },
    bubble: {
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space3,
      borderRadius: radii.md,
      backgroundColor: colors.action.primary,
    },
    message: { textAlign: 'center' },
  });
