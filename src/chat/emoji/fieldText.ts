/** A message holds emoji as markers; a text field holds them as characters that it can draw. */
import { emojiCharacter, emojiMarker, parseRenderSegments } from '../../core/messages/content';
import { EMOJI_KEYS, placeOfEmoji } from '../../media/emoji/pictures';
import { EMOJI_FONT } from '../../platform/input/emojiField.types';

export interface Spelling {
  /** What stands in the field for an emoji that has a picture. */
  characters(key: string, isBig: boolean): string;
  toMarkers(shown: string): string;
}

/** A marker without a picture stays as it is, so that nothing is lost on the way back. */
export const toFieldText = (text: string, spelling: Spelling): string =>
  parseRenderSegments(text)
    .map(segment => {
      if (segment.type === 'text') return segment.text;
      const isBig = segment.type === 'bigemoji';
      const spell = hasPicture(segment.codepoint) ? spelling.characters : emojiMarker;
      return spell(segment.codepoint, isBig);
    })
    .join('');

/** One private character for each picture: one Backspace removes it, and no caret gets inside. */
export const IN_PICTURE_FONT: Spelling = {
  characters: (key, isBig) =>
    String.fromCodePoint(EMOJI_FONT[isBig ? 'big' : 'small'] + (placeOfEmoji(key) ?? 0)),
  toMarkers: shown =>
    shown.replace(/[\u{f0000}-\u{f0fff}]/gu, character => {
      const code = character.codePointAt(0) ?? 0;
      const isBig = code >= EMOJI_FONT.big;
      const key = EMOJI_KEYS[code - EMOJI_FONT[isBig ? 'big' : 'small']];
      return key ? emojiMarker(key, isBig) : character;
    }),
};

/** Invisible, before an emoji that is to be sent big. */
const BIG = '\u2063';

/** Whole, with its skin tone and whatever is joined to it: a part of one is not an emoji of its own. */
const EMOJI =
  /(\u2063?)([#*0-9]\ufe0f\u20e3|\p{Extended_Pictographic}(?:\ufe0f|\p{Emoji_Modifier}|[\u{e0020}-\u{e007f}]|\u200d\p{Extended_Pictographic})*)/gu;

/** The system's own emoji; those from its keyboard become pictures too. */
export const IN_SYSTEM_EMOJI: Spelling = {
  characters: (key, isBig) => (isBig ? BIG : '') + emojiCharacter(key),
  toMarkers: shown =>
    shown
      .replace(EMOJI, (_, big: string, glyph: string) => {
        const key = getCodepointByGlyph(glyph);
        return key ? emojiMarker(key, big === BIG) : glyph;
      })
      // What is left of a big emoji that was deleted.
      .replaceAll(BIG, ''),
};

/** The key of an emoji that has a picture. */
export function getCodepointByGlyph(glyph: string): string | undefined {
  const key = [...glyph].map(part => part.codePointAt(0)?.toString(16).padStart(4, '0')).join('_');
  return hasPicture(key) ? key : undefined;
}

const hasPicture = (key: string) => placeOfEmoji(key) !== undefined;
