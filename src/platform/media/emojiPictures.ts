import type { ImageSourcePropType } from 'react-native';
import type { EmojiPicture } from './emojiPictures.types';

/** The bundler's own way to take in a whole folder. */
declare const require: {
  context(folder: string, isDeep: boolean, names: RegExp): (name: string) => ImageSourcePropType;
};

const packaged = require.context('../../../public/emoji', true, /\.webp$/);

export const emojiPicture: EmojiPicture = (folder, key) => packaged(`./${folder}/${key}.webp`);
