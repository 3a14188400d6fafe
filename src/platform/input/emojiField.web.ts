import { EMOJI_FONT, type EmojiField } from './emojiField.types';

const { family, file, svgFile, small } = EMOJI_FONT;

const needsSvg = CSS.supports('font-tech(color-SVG)') && !CSS.supports('font-tech(color-sbix)');

// With its range named, the browser fetches it only when one of its characters is shown.
const font = new FontFace(family, `url(/emoji/${needsSvg ? svgFile : file})`, {
  unicodeRange: `U+${small.toString(16)}-${(small + 0xfff).toString(16)}`,
  display: 'swap',
});
document.fonts.add(font);

export const emojiField: EmojiField = {
  fontStyle: { fontFamily: `${family}, System` },
  loadFont: () => void font.load().catch(() => {}),

  onComposition(field, listener) {
    const listening = new AbortController();
    if (field instanceof HTMLElement) {
      field.addEventListener('compositionstart', () => listener(true), listening);
      field.addEventListener('compositionend', () => listener(false), listening);
    }
    return () => listening.abort();
  },

  // In the element itself: a new value from outside would throw the caret to the end.
  insert(field, characters, known) {
    if (!(field instanceof HTMLTextAreaElement)) return known.text + characters;
    // Ends a word that is being composed, which would otherwise be written over them.
    field.blur();
    field.setRangeText(characters, field.selectionStart, field.selectionEnd, 'end');
    return field.value;
  },
};
