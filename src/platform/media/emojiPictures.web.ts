import type { EmojiPicture } from './emojiPictures.types';

/** By address: a table of all pictures would be larger than the chat's own code. */
export const emojiPicture: EmojiPicture = (folder, key) => ({
  uri: `/emoji/${folder}/${key}.webp`,
});
