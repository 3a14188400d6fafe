import { AppText, useAppTheme } from '../../ui';
import type { StatusLine } from './transferState';

/** Keeps its line when there is nothing to say. */
export function StatusText({ text, tone, id }: StatusLine & { id: string }) {
  const { colors } = useAppTheme();
  const color = { ...colors.status, accent: colors.action.accent, muted: colors.text.tertiary }[
    tone
  ];
  return (
    <AppText id={id} variant="caption" style={{ color, minHeight: 16 }}>
      {text}
    </AppText>
  );
}
