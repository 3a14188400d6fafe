import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Animated, PanResponder, StyleSheet, View } from 'react-native';
import { allGestures } from '../../platform/screen/gestureStyle';
import { ENDLESS } from '../../ui/endless';
import { openMenuByMouse } from '../../ui/keysAndMouse';
import { palette } from '../../ui/theme/theme';
import type { AssistantStatus } from '../store';
import { type OrbGesture, recognizeGestures } from './gesture';
import { draggedPlace, type Frame, ORB_SIZE, type Position } from './placement';

type OrbPress = 'tap' | 'doubleTap' | 'longPress';

interface Props {
  status: AssistantStatus;
  frame: Frame;
  /** Where it rests. */
  place: Position;
  busy: boolean;
  onPress(press: OrbPress): void;
  onDrop(top: number): void;
}

/** From the outside in. */
const RINGS: Record<AssistantStatus, readonly string[]> = {
  idle: ['#1a1a1a', '#4a4a4a', '#8a8a8a'],
  active: ['#1a73e8', '#4a9af5', '#8ab8fa'],
  success: ['#1b8a3d', '#4caf6e', '#8cd4a0'],
  failure: ['#d93025', '#e85a4f', '#f08c82'],
};
const RING_WIDTH = 3;

const ACTIONS = [
  { name: 'activate', press: 'tap' },
  { name: 'shortcuts', label: '快捷操作', press: 'doubleTap' },
  { name: 'longpress', label: '智能分析', press: 'longPress' },
] as const;

const KEYS = new Map<string, OrbPress>([
  ['Enter', 'tap'],
  [' ', 'doubleTap'],
]);

export function AIFloatingOrb({ status, frame, place, busy, onPress, onDrop }: Props) {
  const [dragged, setDragged] = useState<Position>();
  const pulse = usePulse(status === 'active');
  const handlers = useGestures(gesture => {
    if (busy && !dragged) return;
    if (!('dx' in gesture)) return onPress(gesture.type);
    const position = draggedPlace(frame, place, gesture);
    setDragged(gesture.type === 'drag' ? position : undefined);
    if (gesture.type === 'drop') onDrop(position.top);
  });
  const press = (kind: OrbPress) => {
    if (!busy) onPress(kind);
  };

  return (
    <View
      {...handlers}
      {...openMenuByMouse(() => press('longPress'))}
      accessible
      accessibilityRole="button"
      accessibilityLabel="AI Assistant。单击输入，双击快捷操作，长按智能分析"
      // Disabled, it would lose the keyboard's focus with every analysis.
      aria-busy={busy}
      accessibilityActions={ACTIONS}
      onAccessibilityAction={({ nativeEvent }) => {
        const action = ACTIONS.find(({ name }) => name === nativeEvent.actionName);
        if (action) press(action.press);
      }}
      onKeyDown={event => {
        const kind = KEYS.get(event.nativeEvent.key);
        if (!kind) return;
        event.preventDefault();
        if (!event.nativeEvent.repeat) press(kind);
      }}
      style={[
        styles.orb,
        allGestures,
        dragged ?? place,
        status === 'idle' && !dragged && styles.resting,
      ]}
    >
      <Animated.View style={[StyleSheet.absoluteFill, { opacity: pulse }]}>
        {RINGS[dragged ? 'idle' : status].map((color, ring) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a touch is lost when the ring under it is replaced
          <View key={ring} style={disc(ring, color)} />
        ))}
      </Animated.View>
      <View style={disc(RINGS.idle.length, palette.white)} />
    </View>
  );
}

/** Made once, so that a touch outlasts the drawings that it causes. */
function useGestures(onGesture: (gesture: OrbGesture) => void) {
  const latest = useRef(onGesture);
  useLayoutEffect(() => {
    latest.current = onGesture;
  });
  const [{ cancel, panHandlers }] = useState(() => {
    const { down, move, up, cancel } = recognizeGestures(gesture => latest.current(gesture));
    const { panHandlers } = PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: down,
      onPanResponderMove: (_, { dx, dy }) => move(dx, dy),
      onPanResponderRelease: up,
      onPanResponderTerminate: cancel,
    });
    return { cancel, panHandlers };
  });
  useEffect(() => cancel, [cancel]);
  return panHandlers;
}

function usePulse(isOn: boolean) {
  const [opacity] = useState(() => new Animated.Value(1));
  useEffect(() => {
    if (!isOn) return;
    const fade = (toValue: number) =>
      Animated.timing(opacity, { toValue, duration: 750, ...ENDLESS });
    const pulse = Animated.loop(Animated.sequence([fade(0.55), fade(1)]));
    pulse.start();
    return () => {
      pulse.stop();
      opacity.setValue(1);
    };
  }, [isOn, opacity]);
  return opacity;
}

const disc = (ring: number, backgroundColor: string) => [
  styles.disc,
  { inset: ring * RING_WIDTH, backgroundColor },
];

const styles = StyleSheet.create({
  orb: {
    position: 'absolute',
    width: ORB_SIZE,
    height: ORB_SIZE,
    borderRadius: ORB_SIZE / 2,
    cursor: 'pointer',
    userSelect: 'none',
  },
  resting: { opacity: 0.2 },
  disc: { position: 'absolute', borderRadius: ORB_SIZE / 2 },
});
