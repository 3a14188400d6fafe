import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';

/** Milliseconds without a move: a column that nobody holds has come to rest. */
const REST = 80;
/** Milliseconds. So long after a finger has left it, or a mouse's wheel has turned, what moves is their swing. */
const SWING = 500;
const HELD = Number.POSITIVE_INFINITY;

/**
 * Tells on which row a column comes to rest that somebody turns. What the app, the keyboard or a screen
 * reader brings into view is no turn, nor is a touch that only nudges the column.
 */
export function recognizeTurns(rowHeight: number, onRest: (row: number) => void) {
  let turnsUntil = 0;
  let row = 0;
  /** Whether the turn that goes on has brought another row into the middle, if only for a moment. */
  let isTurned = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const forget = () => {
    clearTimeout(timer);
    isTurned = false;
    if (turnsUntil !== HELD) turnsUntil = 0;
  };
  const hold = () => {
    clearTimeout(timer);
    turnsUntil = HELD;
  };
  const swing = () => {
    clearTimeout(timer);
    turnsUntil = Date.now() + SWING;
    timer = setTimeout(() => {
      if (isTurned) onRest(row);
      isTurned = false;
    }, REST);
  };
  const handlers = {
    onTouchStart: hold,
    onTouchEnd: swing,
    onTouchCancel: swing,
    // An Android phone's scroll view takes the touch away.
    onScrollBeginDrag: hold,
    onScrollEndDrag: swing,
    onWheel: swing,
    onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
      const isTurn = Date.now() <= turnsUntil;
      const next = Math.round(nativeEvent.contentOffset.y / rowHeight);
      if (isTurn && next !== row) isTurned = true;
      row = next;
      if (isTurn && turnsUntil !== HELD) swing();
    },
  };
  return { forget, handlers };
}
