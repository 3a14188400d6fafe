import type { TextStyle } from 'react-native';
import { AppText } from '../../../ui';

export const Mistake = ({ text, style }: { text: string; style?: TextStyle }) => (
  <AppText variant="footnote" tone="danger" aria-live="polite" style={style}>
    {text}
  </AppText>
);
