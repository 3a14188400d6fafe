import { useState } from 'react';

/**
 * A form over a record that may be fetched again at any moment. It follows the record until the
 * person changes something, and from then on keeps the copy that filled it as `source`: saved with
 * a newer copy's version, it would undo what made that copy.
 */
export function useFilledForm<Source, Form>(latest: Source, fill: (source: Source) => Form) {
  const [touched, setTouched] = useState<{ source: Source; form: Form }>();
  const shown = touched ?? { source: latest, form: fill(latest) };
  const change = (fields: Partial<Form>) =>
    setTouched((current = shown) => ({ ...current, form: { ...current.form, ...fields } }));
  return { ...shown, change };
}
