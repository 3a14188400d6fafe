import { useSyncExternalStore } from 'react';
import { toDateKeyFromDate } from '../time/calendar';
import { MINUTE } from '../time/durations';
import { onReturnToForeground } from './foreground';

const today = () => toDateKeyFromDate(Date.now());

/** The device's date, which changes under whoever leaves a screen open or travels. */
export const useToday = () => useSyncExternalStore(onNewDay, today);

/** Returns the function that ends it. */
export function onNewDay(listener: () => void): () => void {
  let known = today();
  const look = () => {
    const isNew = today() !== known;
    known = today();
    if (isNew) listener();
  };
  // One timer until midnight would stand still while the computer sleeps.
  const timer = setInterval(look, MINUTE);
  const stopHearing = onReturnToForeground(look);
  return () => {
    clearInterval(timer);
    stopHearing();
  };
}
