/** What opens under the input, where the keyboard would be. */
import { type ReactNode, useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { device } from '../../../platform/system/device';
import { type AppTheme, useAppTheme, useDismiss, useThemedStyles } from '../../../ui';
import { slideTime } from '../../../ui/theme/slideTime';

export type Panel = 'tools' | 'emoji';

const HEIGHTS = { tools: device.os === 'ios' ? 280 : 260, emoji: 340 };

interface Props {
  /** Null closes it. */
  panel: Panel | null;
  /** The back key was pressed. */
  onClose(): void;
  children(panel: Panel): ReactNode;
}

export function InputPanel({ panel, onClose, children }: Props) {
  const { motion, spacing } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const [openness] = useState(() => new Animated.Value(0));
  // It stays drawn while it closes.
  const [shown, setShown] = useState(panel);
  if (panel && panel !== shown) setShown(panel);

  const isOpen = panel !== null;
  useEffect(() => {
    const moving = Animated.timing(openness, {
      toValue: isOpen ? 1 : 0,
      duration: slideTime(motion.normal),
      easing: motion.state,
      useNativeDriver: false,
    });
    moving.start(({ finished }) => finished && !isOpen && setShown(null));
    return () => moving.stop();
  }, [isOpen, openness, motion]);

  useDismiss(isOpen, onClose);

  // Its ground reaches down to the edge, over the room that the bar leaves there.
  const edge = Math.max(useSafeAreaInsets().bottom, spacing.space2);
  const upTo = (end: number) => openness.interpolate({ inputRange: [0, 1], outputRange: [0, end] });
  if (!shown) return null;
  return (
    <Animated.View
      style={[styles.clip, { height: upTo(HEIGHTS[shown]), marginBottom: upTo(-edge) }]}
    >
      <View
        style={[styles.panel, { height: HEIGHTS[shown] - spacing.space2, paddingBottom: edge }]}
      >
        {children(shown)}
      </View>
    </Animated.View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    clip: { overflow: 'hidden' },
    panel: {
      marginTop: spacing.space2,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border.default,
      backgroundColor: colors.background.grouped,
    },
  });
