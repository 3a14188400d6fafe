import { useEffect, useEffectEvent } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { AppText, type AppTheme, useThemedStyles } from '../../../ui';
import { Backdrop, Overlay } from '../../../ui/overlays/Overlay';
import { immersiveColors } from '../../../ui/theme/theme';
import { swell, useLoop } from '../../loop';

export const MATCH_OVERLAY_DELAY = 3000;

interface Props {
  visible: boolean;
  /** Once for each showing, after the delay. */
  onMatch(): void;
  onClose(): void;
}

export function MatchOverlay({ visible, onMatch, onClose }: Props) {
  const styles = useThemedStyles(createStyles);
  const match = useEffectEvent(onMatch);
  useEffect(() => {
    if (!visible) return;
    const timer = setTimeout(() => match(), MATCH_OVERLAY_DELAY);
    return () => clearTimeout(timer);
  }, [visible]);

  return (
    <Overlay visible={visible} title="奇迹匹配" style={styles.layer} onClose={onClose}>
      <Pulse />
      <AppText variant="title2" style={styles.text}>
        奇迹匹配中...
      </AppText>
      <Backdrop label="取消匹配" onPress={onClose} />
    </Overlay>
  );
}

function Pulse() {
  const styles = useThemedStyles(createStyles);
  const loop = useLoop(2400);
  const transform = [{ scale: swell(loop, 0.85, 1.15) }];
  return <Animated.View style={[styles.disc, { opacity: swell(loop, 0.35, 0.9), transform }]} />;
}

const createStyles = ({ colors }: AppTheme) =>
  StyleSheet.create({
    layer: {
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.overlay.strong,
    },
    disc: {
      position: 'absolute',
      width: 160,
      height: 160,
      borderRadius: 80,
      backgroundColor: colors.action.accent,
    },
    text: { color: immersiveColors.text },
  });
