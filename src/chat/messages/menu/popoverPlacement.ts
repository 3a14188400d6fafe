/** Where the popover with a message's actions stands: above its bubble, below, or where it fits. */
import { clamp } from '../../../core/clamp';

/** In window coordinates. */
export interface Frame {
  x: number;
  y: number;
  width: number;
  height: number;
}

interface PopoverPlacement {
  left: number;
  top: number;
  width: number;
  cellWidth: number;
  /** Points at the bubble. Without one the popover covers the bubble. */
  arrow: { edge: 'top' | 'bottom'; left: number } | null;
}

const ACTIONS_PER_ROW = 6;
export const PANEL_PADDING = 16;
export const ROW_GAP = 8;
export const ARROW = { width: 14, height: 7 };

/** Without its label, which is as high as the phone's owner has made text. */
const ICON_HEIGHT = 50;
const LABEL_HEIGHT = 16;
const WINDOW_MARGIN = 12;
/** Below the screen's header. */
const HIGHEST_TOP = 60;
const GAP = 8;

export function placePopover(args: {
  bubble: Frame;
  window: { width: number; height: number };
  actionCount: number;
  textScale?: number;
}): PopoverPlacement {
  const { bubble, window, actionCount, textScale = 1 } = args;
  const cellWidth = (0.9 * window.width - 2 * PANEL_PADDING) / ACTIONS_PER_ROW;
  const width = Math.min(actionCount, ACTIONS_PER_ROW) * cellWidth + 2 * PANEL_PADDING;
  const rowHeight = ICON_HEIGHT + LABEL_HEIGHT * textScale;
  const height = Math.ceil(actionCount / ACTIONS_PER_ROW) * rowHeight + 2 * PANEL_PADDING;
  const center = bubble.x + bubble.width / 2;
  const left = clamp(center - width / 2, WINDOW_MARGIN, window.width - width - WINDOW_MARGIN);
  const panel = { left, width, cellWidth };
  const arrowLeft = center - left - ARROW.width / 2;

  const above = bubble.y - height - ARROW.height - GAP;
  if (above >= HIGHEST_TOP) {
    return { ...panel, top: above, arrow: { edge: 'bottom', left: arrowLeft } };
  }
  const below = bubble.y + bubble.height + GAP;
  const lowestTop = window.height - height - WINDOW_MARGIN;
  if (below <= lowestTop) return { ...panel, top: below, arrow: { edge: 'top', left: arrowLeft } };
  return { ...panel, top: Math.max(HIGHEST_TOP, lowestTop), arrow: null };
}
