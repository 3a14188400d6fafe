import type { ReactNode } from 'react';
import { Answers } from '../overlays/Answers';
import { AppModal } from '../overlays/AppModal';
import { type Column, ColumnPicker } from './ColumnPicker';

interface ColumnDialogProps {
  title: string;
  columns: readonly Column[];
  confirmText?: string;
  /** Below the columns. */
  children?: ReactNode;
  onConfirm(): void;
  onCancel(): void;
}

/** Columns in a dialog that is open while it is drawn. */
export function ColumnDialog({ title, columns, children, ...answers }: ColumnDialogProps) {
  return (
    <AppModal visible title={title} onClose={answers.onCancel}>
      <ColumnPicker columns={columns} />
      {children}
      <Answers {...answers} />
    </AppModal>
  );
}
