import { useState } from 'react';

const EMPTY = { phone: '', password: '', code: '' };

/** What an account is registered with, and what gives it a new password. */
export function useAccountForm() {
  const [form, setForm] = useState(EMPTY);
  return {
    ...form,
    set: (field: keyof typeof EMPTY) => (text: string) =>
      setForm(current => ({ ...current, [field]: text })),
    clear: () => setForm(EMPTY),
  };
}
