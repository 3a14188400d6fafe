import { ActionBar, AppText, Button } from '../ui';

interface Props {
  count: number;
  label: string;
  isBusy: boolean;
  onPress(): void;
}

/** Below a list in which people are ticked. */
export function SelectionBar({ count, label, isBusy, onPress }: Props) {
  return (
    <ActionBar>
      <AppText tone="secondary">{`已选 ${count} 人`}</AppText>
      <Button title={isBusy ? '提交中...' : label} loading={isBusy} onPress={onPress} />
    </ActionBar>
  );
}
