import type { ReactNode } from 'react';
import { ActionBar, Button, FormColumn, useAppTheme } from '../ui';

interface Props {
  submitLabel: string;
  /** Also while a picture is on its way: it would be missing from what is saved. */
  isBusy: boolean;
  onSubmit(): void;
  children: ReactNode;
}

/** A long form above its button. The fields bring their own distance to the next. */
export function FormPage({ submitLabel, isBusy, onSubmit, children }: Props) {
  const { spacing } = useAppTheme();
  return (
    <>
      <FormColumn style={{ padding: spacing.space4, gap: 0 }}>{children}</FormColumn>
      <ActionBar>
        <Button size="large" title={submitLabel} loading={isBusy} onPress={onSubmit} />
      </ActionBar>
    </>
  );
}

/** The options of chips or segments whose values are their own labels. */
export const optionsOf = (values: readonly string[]) =>
  values.map(value => ({ value, label: value }));
