import { keyboard } from '../../platform/input/keyboard';

/**
 * For what scrolls beside a text field: a tap in it counts, and a drag puts the keyboard away. Not by
 * `keyboardDismissMode`: a browser's list also scrolls as a search shortens it, and would take the focus.
 */
export const besideField = {
  keyboardShouldPersistTaps: 'handled',
  onScrollBeginDrag: keyboard.dismiss,
} as const;
