import type { ComponentProps } from 'react';
import { Input } from '../ui/controls/Input';

/** The form keeps the distance between its fields. After Enter the focus stays, for a correction. */
export function FormInput({ containerStyle, ...props }: ComponentProps<typeof Input>) {
  return (
    <Input blurOnSubmit={false} {...props} containerStyle={[{ marginBottom: 0 }, containerStyle]} />
  );
}
