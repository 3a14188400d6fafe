/** What the fingers on a page of the preview mean: each signal gives the next state and its effects. */
import { clamp } from '../../core/clamp';
import type { Size } from '../../platform/media/pictures.types';

/** Of the window's height. The rest is for the buttons, and for a tap that closes. */
export const MEDIA_HEIGHT = 0.8;

export const LONG_PRESS = 500;
/** Milliseconds within which a second tap makes a double tap. So long a single one waits. */
export const DOUBLE_TAP = 280;

/** Points that a finger may wander and still be pressing. */
const SLOP = 8;
const SWIPE_DOWN = 100;
const LARGEST_SCALE = 4;
/** Up to here a picture counts as not enlarged. */
const NEARLY_WHOLE = 1.05;

export interface Zoom {
  scale: number;
  x: number;
  y: number;
}

export const WHOLE: Zoom = { scale: 1, x: 0, y: 0 };

export interface Page {
  /** Of the area that the picture is fitted into. */
  width: number;
  height: number;
  canZoom: boolean;
  /** Of a long picture. */
  readingScale?: number;
}

/**
 * A long screenshot can be read only where it is as wide as the page, or has its own size in a wider one.
 * Undefined for other pictures.
 */
export function readingScaleOf(picture: Size, page: Size): number | undefined {
  const scale = (Math.min(page.width / picture.width, 1) * picture.height) / page.height;
  return scale > LARGEST_SCALE ? scale : undefined;
}

/** `spread` is the distance of two fingers, 0 with one; `dx` and `dy` count from the touch on. */
export type Signal =
  | { type: 'touch'; spread: number }
  | { type: 'move'; dx: number; dy: number; spread: number }
  | { type: 'held' }
  | { type: 'release'; dx: number; dy: number; vx: number; now: number }
  | { type: 'interrupt'; dx: number; vx: number };

export type Effect =
  | { type: 'zoom'; zoom: Zoom; isAnimated: boolean }
  | { type: 'swipe'; dx: number }
  | { type: 'endSwipe'; dx: number; vx: number }
  | { type: 'openActions' | 'close' | 'closeSoon' | 'stayOpen' };

interface Touch {
  /** As it was when the touch, or its pinch, began. */
  from: Zoom;
  firstSpread: number;
  hasMoved: boolean;
  isMultiTouch: boolean;
  isPaging: boolean;
}

export interface GestureState {
  zoom: Zoom;
  lastTapAt: number | null;
  touch: Touch | null;
}

export const AT_REST: GestureState = { zoom: WHOLE, lastTapAt: null, touch: null };

type Step = [GestureState, ...Effect[]];

export function followGesture(state: GestureState, signal: Signal, page: Page): Step {
  if (signal.type === 'touch') return [{ ...state, touch: begin(state.zoom, signal.spread, page) }];
  const { touch } = state;
  if (!touch) return [state];
  switch (signal.type) {
    case 'move':
      return move(state, touch, signal, page);
    case 'held':
      if (touch.hasMoved || touch.isMultiTouch) return [state];
      // What the finger does from here on belongs to the sheet.
      return [{ ...state, lastTapAt: null, touch: null }, { type: 'openActions' }];
    case 'release':
      return release({ ...state, touch: null }, touch, signal, page);
    case 'interrupt': {
      const ended = { ...state, touch: null };
      return touch.isPaging ? [ended, { type: 'endSwipe', dx: signal.dx, vx: signal.vx }] : [ended];
    }
  }
}

const begin = (from: Zoom, spread: number, { canZoom }: Page): Touch => ({
  from,
  firstSpread: spread,
  hasMoved: false,
  isMultiTouch: canZoom && spread > 0,
  isPaging: false,
});

function move(
  state: GestureState,
  before: Touch,
  { dx, dy, spread }: Extract<Signal, { type: 'move' }>,
  page: Page,
): Step {
  const touch = {
    ...before,
    hasMoved: before.hasMoved || Math.abs(dx) > SLOP || Math.abs(dy) > SLOP,
  };
  const zoomed = (zoom: Zoom): Step => [
    { ...state, zoom, touch },
    { type: 'zoom', zoom, isAnimated: false },
  ];

  if (page.canZoom && spread > 0) {
    touch.isMultiTouch = true;
    if (touch.firstSpread === 0) [touch.from, touch.firstSpread] = [state.zoom, spread];
    const largest = page.readingScale ?? LARGEST_SCALE;
    const scale = clamp((touch.from.scale * spread) / touch.firstSpread, 1, largest);
    // What is in the middle of a long picture would else end far away from there.
    const growth = page.readingScale ? scale / state.zoom.scale : 1;
    return zoomed(withinEdges({ ...state.zoom, scale, y: state.zoom.y * growth }, page));
  }
  if (touch.from.scale > 1) {
    return zoomed(withinEdges({ ...touch.from, scale: state.zoom.scale }, page, { dx, dy }));
  }
  if (touch.isMultiTouch) return [{ ...state, touch }];
  touch.isPaging ||= Math.abs(dx) > SLOP && isHorizontalPan(dx, dy);
  return touch.isPaging
    ? [
        { ...state, touch },
        { type: 'swipe', dx },
      ]
    : [{ ...state, touch }];
}

function release(
  state: GestureState,
  touch: Touch,
  { dx, dy, vx, now }: Extract<Signal, { type: 'release' }>,
  page: Page,
): Step {
  const { canZoom } = page;
  const isWhole = shouldSnapToCenter(state.zoom.scale);
  const settle = (zoom: Zoom): Step => [
    { ...state, zoom, lastTapAt: null },
    { type: 'zoom', zoom, isAnimated: true },
  ];

  const isDownward = dy > SWIPE_DOWN && dy > 1.2 * Math.abs(dx);
  if (isDownward && isWhole && !touch.isMultiTouch) return [state, { type: 'close' }];
  if (touch.isPaging) return [state, { type: 'endSwipe', dx, vx }];
  if (touch.hasMoved || touch.isMultiTouch) return isWhole && canZoom ? settle(WHOLE) : [state];

  const isSecondTap = canZoom && isDoubleTapGesture(state.lastTapAt, now);
  if (!isSecondTap) return [{ ...state, lastTapAt: now }, { type: 'closeSoon' }];
  return [...settle(state.zoom.scale > 1 ? WHOLE : closeUp(page)), { type: 'stayOpen' }];
}

/** A long picture is read from its top. */
const closeUp = (page: Page): Zoom =>
  page.readingScale
    ? withinEdges({ scale: page.readingScale, x: 0, y: Number.POSITIVE_INFINITY }, page)
    : { ...WHOLE, scale: 2 };

/** The edges of the enlarged area never come inside the page's. A long picture is never wider. */
function withinEdges({ scale, x, y }: Zoom, page: Page, { dx, dy } = { dx: 0, dy: 0 }): Zoom {
  const room = (side: number) => ((scale - 1) * side) / 2;
  const across = page.readingScale ? 0 : room(page.width);
  return { scale, x: clampPan(x, dx, across), y: clampPan(y, dy, room(page.height)) };
}

const clampPan = (start: number, delta: number, limit: number) =>
  clamp(start + delta, -limit, limit) || 0;

const isHorizontalPan = (dx: number, dy: number) => Math.abs(dx) > Math.abs(dy);

const shouldSnapToCenter = (scale: number) => scale <= NEARLY_WHOLE;

const isDoubleTapGesture = (lastTapAt: number | null, now: number) =>
  lastTapAt !== null && now - lastTapAt < DOUBLE_TAP;

/** An iPhone's player lets its taps through to the backdrop. */
export function shouldCloseOnBackdropPress(os: string, type: string, y: number, height: number) {
  const isOnPlayer = Math.abs(y - height / 2) < (height * MEDIA_HEIGHT) / 2;
  return !(os === 'ios' && type === 'video' && isOnPlayer);
}
