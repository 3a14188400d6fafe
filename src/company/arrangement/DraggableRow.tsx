import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { Animated, type KeyDownEvent, PanResponder, StyleSheet, View } from 'react-native';
import { clamp } from '../../core/clamp';
import { allGestures } from '../../platform/screen/gestureStyle';
import { type AppTheme, useAppTheme, useThemedStyles } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { dragTarget } from './arrangement';

interface Props {
  name: string;
  index: number;
  itemCount: number;
  minHeight: number;
  onMove(from: number, to: number): void;
  /** The page must not scroll meanwhile. */
  onDragging(isDragging: boolean): void;
  children: ReactNode;
}

const ACTIONS = [
  { name: 'increment', label: '下移' },
  { name: 'decrement', label: '上移' },
];
const STEPS: Record<string, number> = { increment: 1, decrement: -1, ArrowDown: 1, ArrowUp: -1 };

/** A row with a handle at its end, by which a finger, a screen reader or the arrow keys move it. */
export function DraggableRow(props: Props) {
  const { name, index, itemCount, minHeight, onMove, onDragging, children } = props;
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const [offset] = useState(() => new Animated.Value(0));
  const [isDragged, setIsDragged] = useState(false);
  /** Large type makes a row higher. */
  const [height, setHeight] = useState(minHeight);

  const moveBy = (rows: number) => {
    const target = dragTarget(index, rows, itemCount);
    if (target !== index) onMove(index, target);
    return target - index;
  };
  const start = () => {
    setIsDragged(true);
    onDragging(true);
  };
  /** Beyond the first and the last row it would leave its card. */
  const within = (distance: number) =>
    clamp(distance, -index * height, (itemCount - 1 - index) * height);
  const follow = (distance: number) => offset.setValue(within(distance));
  const drop = (distance: number, { moves }: { moves: boolean }) => {
    // It settles from where the finger left it, whichever place it has by then.
    offset.setValue(within(distance) - (moves ? moveBy(distance / height) : 0) * height);
    Animated.spring(offset, { toValue: 0, bounciness: 0, useNativeDriver: false }).start();
    setIsDragged(false);
    onDragging(false);
  };
  // A gesture outlives the drawing in which it began.
  const latest = useRef({ start, follow, drop });
  useLayoutEffect(() => {
    latest.current = { start, follow, drop };
  });
  const [gesture] = useState(() =>
    PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onMoveShouldSetPanResponder: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: () => latest.current.start(),
      onPanResponderMove: (_, { dy }) => latest.current.follow(dy),
      onPanResponderRelease: (_, { dy }) => latest.current.drop(dy, { moves: true }),
      onPanResponderTerminate: (_, { dy }) => latest.current.drop(dy, { moves: false }),
    }),
  );
  const keys = {
    onKeyDown: (event: KeyDownEvent) => {
      if (moveBy(STEPS[event.nativeEvent.key] ?? 0)) event.preventDefault();
    },
  };

  return (
    <Animated.View
      onLayout={event => setHeight(event.nativeEvent.layout.height || minHeight)}
      style={[
        styles.row,
        isDragged && styles.dragged,
        { minHeight, transform: [{ translateY: offset }] },
      ]}
    >
      {children}
      <View
        accessible
        focusable
        role="button"
        accessibilityLabel={`拖拽排序${name}`}
        accessibilityActions={ACTIONS}
        onAccessibilityAction={event => moveBy(STEPS[event.nativeEvent.actionName] ?? 0)}
        style={[styles.handle, allGestures]}
        {...keys}
        {...gesture.panHandlers}
      >
        <Icon name="menu" color={colors.icon.secondary} />
      </View>
    </Animated.View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.surface.primary,
      userSelect: 'none',
    },
    dragged: { zIndex: 1, backgroundColor: colors.background.selected },
    handle: {
      alignSelf: 'stretch',
      justifyContent: 'center',
      paddingHorizontal: spacing.space4,
      outlineOffset: -2,
    },
  });
