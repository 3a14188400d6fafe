import { useEffect, useRef, useState } from 'react';
import { Animated } from 'react-native';
import { nativeDriver } from '../../platform/screen/nativeDriver';
import { clampCarouselTranslate, clampPage, resolvePageAfterSwipe } from './paging';

/** The page in view, and the offset of the strip on which the pages stand side by side. */
export function useStrip(first: number, count: number, width: number) {
  const [wanted, setWanted] = useState(first);
  const index = clampPage(wanted, count);
  const [offset] = useState(() => new Animated.Value(-index * width));
  const position = useRef({ now: -index * width, atSwipeStart: null as number | null });
  const strip = { index, count, width };

  // A swipe may catch the strip while it still glides.
  useEffect(() => {
    const id = offset.addListener(({ value }) => {
      position.current.now = value;
    });
    return () => offset.removeListener(id);
  }, [offset]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a turn of the page glides there itself
  useEffect(() => offset.setValue(-index * width), [offset, width, count]);

  function glideTo(page: number): void {
    setWanted(page);
    Animated.spring(offset, {
      toValue: -page * width,
      bounciness: 0,
      speed: 24,
      useNativeDriver: nativeDriver,
    }).start();
  }

  return {
    index,
    offset,
    swipe(dx: number): void {
      position.current.atSwipeStart ??= position.current.now;
      offset.setValue(clampCarouselTranslate(position.current.atSwipeStart + dx, strip));
    },
    endSwipe(dx: number, vx: number): void {
      position.current.atSwipeStart = null;
      glideTo(resolvePageAfterSwipe(dx, vx, strip));
    },
    turn: (pages: 1 | -1) => glideTo(clampPage(index + pages, count)),
  };
}
