import type { TextStyle } from 'react-native';

/** For a text field of several lines that grows with its text. */
export const growingField = { fieldSizing: 'content' } as TextStyle;
