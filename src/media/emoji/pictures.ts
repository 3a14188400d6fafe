/** The emoji that have a picture. A key is the emoji's code points in hexadecimal, joined by "_". */
import { emojiPicture } from '../../platform/media/emojiPictures';
import keys from './keys.json';

/** In the order of the picture font. */
export const EMOJI_KEYS: readonly string[] = keys;

const places = new Map(keys.map((key, place) => [key, place]));

export const placeOfEmoji = (key: string) => places.get(key);

export const getEmojiImage = (key: string) =>
  places.has(key) ? emojiPicture('3d', key) : undefined;

export const getEmojiImageSmall = (key: string) =>
  places.has(key) ? emojiPicture('3d_64', key) : undefined;
