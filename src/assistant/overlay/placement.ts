/** Where the orb and its menu stand, in points from the window's top left corner. */
import { clamp } from '../../core/clamp';

export const ORB_SIZE = 40;
export const MARGIN = 12;
const ORB_SNAP_RIGHT = 30;
/** Above input bars, toolbars and buttons that float in the corner. */
const FIRST_HEIGHT = 150;
const PANEL_WIDTH = 320;
const PANEL_GAP = 8;

export interface Frame {
  width: number;
  height: number;
  /** What the system keeps for itself at the edges. */
  insets: { top: number; bottom: number };
}

export interface Position {
  left: number;
  top: number;
}

/** At the right edge, at the height where it was let go. */
export function restingPlace({ width, height, insets }: Frame, droppedAt?: number): Position {
  const lowest = height - insets.bottom - ORB_SIZE;
  return {
    left: Math.max(0, width - ORB_SIZE - ORB_SNAP_RIGHT),
    top: clamp(droppedAt ?? lowest - FIRST_HEIGHT, insets.top, lowest),
  };
}

export const draggedPlace = (
  { width, height }: Frame,
  from: Position,
  { dx, dy }: { dx: number; dy: number },
): Position => ({
  left: clamp(from.left + dx, 0, width - ORB_SIZE),
  top: clamp(from.top + dy, 0, height - ORB_SIZE),
});

/** Flush with the orb's right edge, on the side of it that has more room. */
export function shortcutPanelPlace(frame: Frame, orb: Position) {
  const width = Math.min(PANEL_WIDTH, frame.width - 2 * MARGIN);
  const left = clamp(orb.left + ORB_SIZE - width, MARGIN, frame.width - width - MARGIN);
  return orb.top < frame.height / 2
    ? { width, left, top: orb.top + ORB_SIZE + PANEL_GAP }
    : { width, left, bottom: frame.height - orb.top + PANEL_GAP };
}
