import type { TextStyle } from 'react-native';

/** For a text field of several lines that grows with its text: phones need nothing. */
export const growingField: TextStyle = {};
