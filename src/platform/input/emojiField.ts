import type { EmojiField } from './emojiField.types';

export const emojiField: EmojiField = {
  fontStyle: null,
  loadFont() {},
  onComposition: () => () => {},
  // The field keeps the caret's distance from the end of its text, so it lands behind them.
  insert: (_, characters, { text, selection }) =>
    text.slice(0, selection.start) + characters + text.slice(selection.end),
  // It holds nothing that others couldn't read.
  onClipboard: () => () => {},
};
