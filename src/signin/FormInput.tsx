import type { ComponentProps } from 'react';
import { Input } from '../ui/controls/Input';

/** A field between whose neighbours the form itself keeps the distance. */
export function FormInput({ containerStyle, ...props }: ComponentProps<typeof Input>) {
  return <Input {...props} containerStyle={[{ marginBottom: 0 }, containerStyle]} />;
}
