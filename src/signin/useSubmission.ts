import { useState } from 'react';

/** One submission at a time: a code works once, so a second press would only be refused. */
export function useSubmission(send: () => Promise<void>) {
  const [isSubmitting, setIsSubmitting] = useState(false);
  const submit = async () => {
    if (isSubmitting) return;
    setIsSubmitting(true);
    await send().finally(() => setIsSubmitting(false));
  };
  return { isSubmitting, submit };
}
