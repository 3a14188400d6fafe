import type { ReactNode } from 'react';
import { AppText, ListRow } from '../ui';
import { useValueWidth } from '../ui/text/useTextScale';

interface Props {
  label: string;
  value?: string;
  /** In place of a value. */
  children?: ReactNode;
  danger?: boolean;
  onPress?(): void;
}

/** One thing about the user's account, and what it is set to. */
export function ProfileItem({ label, value, children, danger, onPress }: Props) {
  const width = useValueWidth();
  const shown = children ?? (
    <AppText variant="subhead" tone="secondary" numberOfLines={1} style={width}>
      {value}
    </AppText>
  );
  return <ListRow title={label} trailing={shown} danger={danger} onPress={onPress} />;
}
