import type { ImageStyle } from 'react-native';

/** For a picture inside a text, which would otherwise stand too high and push the lines apart. */
export const pictureInText = { verticalAlign: 'bottom' } as ImageStyle;
