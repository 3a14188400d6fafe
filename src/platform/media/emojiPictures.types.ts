import type { ImageSourcePropType } from 'react-native';

/** The picture of an emoji that exists, from public/emoji/: 256 pixels in "3d", 64 in "3d_64". */
export type EmojiPicture = (folder: '3d' | '3d_64', key: string) => ImageSourcePropType;
