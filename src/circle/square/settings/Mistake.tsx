import { AppText } from '../../../ui';

export const Mistake = ({ text }: { text: string }) => (
  <AppText variant="footnote" tone="danger" aria-live="polite">
    {text}
  </AppText>
);
