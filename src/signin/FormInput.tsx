import type { ComponentProps } from 'react';
import { keyboard } from '../platform/input/keyboard';
import { Input } from '../ui/controls/Input';

/** The form keeps the distance between its fields. After Enter on real keys the focus stays, for a correction. */
export function FormInput({ containerStyle, ...props }: ComponentProps<typeof Input>) {
  return (
    <Input
      blurOnSubmit={!keyboard.hasKeys()}
      {...props}
      containerStyle={[{ marginBottom: 0 }, containerStyle]}
    />
  );
}
