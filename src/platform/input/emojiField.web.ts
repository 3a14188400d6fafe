import { EMOJI_FONT, type EmojiField } from './emojiField.types';
import { keyboard } from './keyboard.web';

const { family, file, svgFile, small } = EMOJI_FONT;

const needsSvg = CSS.supports('font-tech(color-SVG)') && !CSS.supports('font-tech(color-sbix)');

// With its range named, the browser fetches it only when one of its characters is shown.
const font = new FontFace(family, `url(/emoji/${needsSvg ? svgFile : file})`, {
  unicodeRange: `U+${small.toString(16)}-${(small + 0xfff).toString(16)}`,
  display: 'swap',
});
document.fonts.add(font);

/** Beside the text: what was copied as the field shows it, which has big emoji too. */
const AS_SHOWN = 'application/x-emoji-field';
/** More would take a command seconds. They keep the system's emoji. */
const MOST_LINES = 200;

export const emojiField: EmojiField = {
  fontStyle: { fontFamily: `${family}, System` },
  loadFont: () => void font.load().catch(() => {}),

  onComposition(field, listener) {
    const listening = new AbortController();
    // A phone's keyboard composes every word, until the blank behind it.
    if (field instanceof HTMLElement && keyboard.hasKeys()) {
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
    if (keyboard.hasKeys()) {
      // Whoever has clicked writes on, or sends with Enter.
      field.focus();
      document.execCommand('insertText', false, characters);
    } else field.setRangeText(characters, field.selectionStart, field.selectionEnd, 'end');
    return field.value;
  },

  onClipboard(field, toText, toShown) {
    const listening = new AbortController();
    if (!(field instanceof HTMLTextAreaElement)) return () => {};
    const copy = (event: ClipboardEvent) => {
      const shown = field.value.slice(field.selectionStart, field.selectionEnd);
      const text = toText(shown);
      if (text === shown) return;
      event.preventDefault();
      event.clipboardData?.setData('text/plain', text);
      event.clipboardData?.setData(AS_SHOWN, shown);
      // Unlike a new value, a command can be undone.
      if (event.type === 'cut') document.execCommand('delete');
    };
    const paste = (event: ClipboardEvent) => {
      const text = event.clipboardData?.getData('text/plain') ?? '';
      const shown = event.clipboardData?.getData(AS_SHOWN) || toShown(text);
      if (text === shown || text.split('\n').length > MOST_LINES) return;
      event.preventDefault();
      document.execCommand('insertText', false, shown);
    };
    field.addEventListener('copy', copy, listening);
    field.addEventListener('cut', copy, listening);
    field.addEventListener('paste', paste, listening);
    return () => listening.abort();
  },
};
