import type { ComponentType } from 'react';

export interface SystemPickerProps {
  mode: 'date' | 'time';
  value: Date;
  earliest?: Date;
  latest?: Date;
  theme: 'light' | 'dark';
  testID?: string;
  onChange(value: Date): void;
  /** A dialog has been answered, with or without a value. */
  onClose(): void;
}

/** Null where the system has none that keeps to a 24-hour clock and to the given limits. */
export type SystemPicker = {
  /** A dialog opens by being drawn; a wheel needs a place, and reports every turn. */
  kind: 'dialog' | 'wheel';
  Picker: ComponentType<SystemPickerProps>;
} | null;
