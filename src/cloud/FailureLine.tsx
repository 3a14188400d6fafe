import { AppText } from '../ui';

/** Why the button above it has done nothing; without a text it takes no room. */
export const FailureLine = ({ text }: { text: string }) =>
  text !== '' && (
    <AppText role="alert" variant="footnote" tone="danger">
      {text}
    </AppText>
  );
