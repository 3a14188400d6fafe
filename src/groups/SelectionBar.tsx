import { showAlert } from '../platform/dialogs/alert';
import { ActionBar, AppText, Button } from '../ui';

interface Props {
  userIds: string[];
  label: string;
  isBusy: boolean;
  /** Never with nobody. */
  onSubmit(userIds: string[]): void;
}

/** Below a list in which people are ticked. */
export function SelectionBar({ userIds, label, isBusy, onSubmit }: Props) {
  const submit = () =>
    userIds.length === 0 ? showAlert('提示', '至少选择 1 人') : onSubmit(userIds);
  return (
    <ActionBar>
      <AppText tone="secondary">{`已选 ${userIds.length} 人`}</AppText>
      <Button title={isBusy ? '提交中...' : label} loading={isBusy} onPress={submit} />
    </ActionBar>
  );
}
