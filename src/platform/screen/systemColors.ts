import { Appearance } from 'react-native';
import type { SystemColors } from './systemColors.types';

/** A phone has colours of its own for its dialogs, its keyboard and web pages, in either scheme. */
export const showSystemColors = ({ scheme, followsDevice }: SystemColors): void =>
  Appearance.setColorScheme(followsDevice ? 'auto' : scheme);
