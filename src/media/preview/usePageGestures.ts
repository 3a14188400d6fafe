import { useEffect, useRef, useState } from 'react';
import { Animated, type GestureResponderEvent, PanResponder } from 'react-native';
import { nativeDriver } from '../../platform/screen/nativeDriver';
import {
  AT_REST,
  DOUBLE_TAP,
  type Effect,
  followGesture,
  LONG_PRESS,
  type Page,
  type Signal,
} from './gesture';

/** What a page asks of the preview around it. */
export interface PageRequests {
  swipe(dx: number): void;
  endSwipe(dx: number, vx: number): void;
  openActions(): void;
  close(): void;
}

interface Options extends Page {
  requests: PageRequests;
  /** Points from above. Touches that begin further down are left to what lies there. */
  reach?: number;
  /** Whether the page itself answers a tap there: any other closes the preview. */
  answersTap?(place: { x: number; y: number }): boolean;
}

/** Feeds a page's touches to `followGesture` and carries out what it says, without drawing again. */
export function usePageGestures(options: Options) {
  const latest = useRef(options);
  useEffect(() => {
    latest.current = options;
  });
  const [gestures] = useState(() => createGestures(() => latest.current));
  useEffect(() => gestures.stop, [gestures]);
  return gestures;
}

function createGestures(options: () => Options) {
  const values = {
    scale: new Animated.Value(1),
    x: new Animated.Value(0),
    y: new Animated.Value(0),
  };
  let state = AT_REST;
  let begunAt = { x: 0, y: 0 };
  let holding: ReturnType<typeof setTimeout> | undefined;
  let closing: ReturnType<typeof setTimeout> | undefined;

  function send(signal: Signal): void {
    const [next, ...effects] = followGesture(state, signal, options());
    state = next;
    if (!state.touch) clearTimeout(holding);
    effects.forEach(carryOut);
  }

  function carryOut(effect: Effect): void {
    const { requests, answersTap } = options();
    switch (effect.type) {
      case 'zoom':
        for (const name of ['scale', 'x', 'y'] as const) {
          const [value, toValue] = [values[name], effect.zoom[name]];
          if (!effect.isAnimated) value.setValue(toValue);
          else Animated.spring(value, { toValue, useNativeDriver: nativeDriver }).start();
        }
        break;
      case 'swipe':
        requests.swipe(effect.dx);
        break;
      case 'endSwipe':
        requests.endSwipe(effect.dx, effect.vx);
        break;
      case 'closeSoon':
      case 'stayOpen':
        clearTimeout(closing);
        if (effect.type === 'closeSoon' && !answersTap?.(begunAt)) {
          closing = setTimeout(requests.close, DOUBLE_TAP);
        }
        break;
      default:
        requests[effect.type]();
    }
  }

  const { panHandlers } = PanResponder.create({
    // Asked once: what isn't taken at its start belongs to the layer that the phones' previews lie in.
    onStartShouldSetPanResponder: ({ nativeEvent }) =>
      nativeEvent.locationY < (options().reach ?? Infinity),
    onPanResponderTerminationRequest: () => false,
    onPanResponderGrant(event) {
      const { locationX: x, locationY: y } = event.nativeEvent;
      begunAt = { x, y };
      send({ type: 'touch', spread: spreadOf(event) });
      holding = setTimeout(() => send({ type: 'held' }), LONG_PRESS);
    },
    onPanResponderMove: (event, { dx, dy }) =>
      send({ type: 'move', dx, dy, spread: spreadOf(event) }),
    onPanResponderRelease: (_, { dx, dy, vx }) =>
      send({ type: 'release', dx, dy, vx, now: Date.now() }),
    onPanResponderTerminate: (_, { dx, vx }) => send({ type: 'interrupt', dx, vx }),
  });

  return {
    handlers: panHandlers,
    scale: values.scale,
    transform: [{ translateX: values.x }, { translateY: values.y }, { scale: values.scale }],
    stop(): void {
      clearTimeout(holding);
      clearTimeout(closing);
    },
  };
}

function spreadOf({ nativeEvent }: GestureResponderEvent): number {
  const [one, other] = nativeEvent.touches;
  return one && other ? Math.hypot(one.pageX - other.pageX, one.pageY - other.pageY) : 0;
}
