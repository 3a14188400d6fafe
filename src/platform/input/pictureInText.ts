import type { ImageStyle } from 'react-native';

/** For a picture inside a text: a phone puts it on the line, and can't be told otherwise. */
export const pictureInText: ImageStyle = {};
