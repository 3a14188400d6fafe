import { type ComponentProps, useState } from 'react';
import { Input } from '../../ui';

interface NumberFieldProps extends Omit<ComponentProps<typeof Input>, 'value' | 'onChange'> {
  value: number | null;
  /** In place of nothing, and of 0. */
  fallback?: number;
  onChange(value: number): void;
}

/** A whole number. While it is being typed the field may be empty; then it shows what counts. */
export function NumberField({ value, fallback = 0, onChange, ...input }: NumberFieldProps) {
  const [typed, setTyped] = useState<string>();
  return (
    <Input
      inputMode="numeric"
      maxLength={6}
      {...input}
      value={typed ?? String(value ?? fallback)}
      onChangeText={text => {
        const digits = text.replace(/\D/g, '');
        setTyped(digits);
        onChange(Number(digits) || fallback);
      }}
      onBlur={() => setTyped(undefined)}
    />
  );
}
