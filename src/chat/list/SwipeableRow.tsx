import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Easing, PanResponder, Pressable, StyleSheet, View } from 'react-native';
import { clamp } from '../../core/clamp';
import { sidewaysGestures } from '../../platform/screen/gestureStyle';
import { nativeDriver } from '../../platform/screen/nativeDriver';
import { AppText, type AppTheme, useThemedStyles } from '../../ui';
import { slideTime } from '../../ui/theme/slideTime';
import { getSwipeTarget, OPEN_OFFSET, resolveSwipeDirection, type SwipeDirection } from './swipe';

export interface RowAction {
  label: string;
  tone: 'accent' | 'warning' | 'danger';
  onPress(): void;
}

interface Props {
  /** On an opaque ground: the buttons lie behind it. */
  children: ReactNode;
  actions: readonly RowAction[];
  /** The list must not scroll meanwhile. */
  onSwipe(isSwiping: boolean): void;
}

/** At most one row in the app is open. */
let openRow: { close(): void } | null = null;

export const closeOpenRow = () => openRow?.close();

/** A swipe to the left shows the row's actions; anything else closes it again. */
export function SwipeableRow({ children, actions, onSwipe }: Props) {
  const styles = useThemedStyles(createStyles);
  const [isClosed, setIsClosed] = useState(true);
  const [row] = useState(() => swipeableRow({ onSwipe, onChange: setIsClosed }));
  useEffect(() => row.end, [row]);

  return (
    <View style={styles.frame}>
      <View aria-hidden={isClosed} style={styles.actions}>
        {actions.map(({ label, tone, onPress }) => (
          <Pressable
            key={label}
            accessibilityRole="button"
            // Behind the content: the same actions are in the row's menu.
            tabIndex={-1}
            style={[styles.action, styles[tone]]}
            onPress={() => {
              row.close();
              onPress();
            }}
          >
            <AppText variant="footnote" tone="inverse" style={styles.label}>
              {label}
            </AppText>
          </Pressable>
        ))}
      </View>
      <Animated.View
        {...row.panHandlers}
        style={[sidewaysGestures, { transform: [{ translateX: row.offset }] }]}
      >
        {/* A browser takes the end of a swipe, and the tap that closes the row, for a press. */}
        <View style={!isClosed && styles.still}>{children}</View>
      </Animated.View>
    </View>
  );
}

function swipeableRow({
  onSwipe,
  onChange,
}: Pick<Props, 'onSwipe'> & { onChange(isClosed: boolean): void }) {
  const offset = new Animated.Value(0);
  let live = 0;
  let start = 0;
  let isOpen = false;
  let isSwiping = false;
  let direction: SwipeDirection = 'pending';
  offset.addListener(({ value }) => {
    live = value;
  });

  const animateTo = (toValue: number) =>
    Animated.timing(offset, {
      toValue,
      duration: slideTime(180),
      easing: Easing.out(Easing.cubic),
      useNativeDriver: nativeDriver,
    }).start(({ finished }) => {
      if (finished && toValue === 0) onChange(true);
    });

  const row = {
    close() {
      if (openRow === row) openRow = null;
      isOpen = false;
      animateTo(0);
    },
  };
  const open = () => {
    if (openRow !== row) openRow?.close();
    openRow = row;
    isOpen = true;
    animateTo(OPEN_OFFSET);
  };
  const endSwipe = () => {
    if (isSwiping) onSwipe(false);
    isSwiping = false;
  };
  const claimsMove = (_: unknown, { dx, dy }: { dx: number; dy: number }) => {
    direction = resolveSwipeDirection(direction, dx, dy);
    return direction === 'horizontal' && (isOpen || dx < 0);
  };
  const release = (_: unknown, { dx, vx }: { dx: number; vx: number }) => {
    endSwipe();
    if (getSwipeTarget({ offset: live, dx, vx, wasOpen: isOpen }) === OPEN_OFFSET) open();
    else row.close();
  };

  const { panHandlers } = PanResponder.create({
    onStartShouldSetPanResponderCapture: () => {
      direction = isOpen ? 'horizontal' : 'pending';
      return isOpen;
    },
    onMoveShouldSetPanResponderCapture: claimsMove,
    onMoveShouldSetPanResponder: claimsMove,
    onPanResponderGrant: () => {
      isSwiping = true;
      onChange(false);
      onSwipe(true);
      if (openRow !== row) openRow?.close();
      offset.stopAnimation();
      start = live;
    },
    onPanResponderMove: (_, { dx }) => offset.setValue(clamp(start + dx, OPEN_OFFSET, 0)),
    onPanResponderRelease: release,
    onPanResponderTerminate: release,
    onPanResponderTerminationRequest: () => false,
    onShouldBlockNativeResponder: () => true,
  });

  return {
    offset,
    panHandlers,
    close: row.close,
    end() {
      offset.removeAllListeners();
      offset.stopAnimation();
      endSwipe();
      if (openRow === row) openRow = null;
    },
  };
}

const createStyles = ({ colors }: AppTheme) =>
  StyleSheet.create({
    frame: { overflow: 'hidden' },
    actions: { position: 'absolute', top: 0, right: 0, bottom: 0, flexDirection: 'row' },
    action: {
      width: -OPEN_OFFSET / 3,
      alignItems: 'center',
      justifyContent: 'center',
    },
    label: { fontWeight: '600' },
    still: { pointerEvents: 'none' },
    accent: { backgroundColor: colors.action.accent },
    warning: { backgroundColor: colors.status.warning },
    danger: { backgroundColor: colors.action.danger },
  });
