import { Answers } from '../overlays/Answers';
import { AppModal } from '../overlays/AppModal';
import { type Column, ColumnPicker } from './ColumnPicker';

interface ColumnDialogProps {
  title: string;
  columns: readonly Column[];
  confirmText?: string;
  onConfirm(): void;
  onCancel(): void;
}

/** Columns in a dialog that is open while it is drawn. */
export function ColumnDialog({ title, columns, ...answers }: ColumnDialogProps) {
  return (
    <AppModal visible title={title} onClose={answers.onCancel}>
      <ColumnPicker columns={columns} />
      <Answers {...answers} />
    </AppModal>
  );
}
