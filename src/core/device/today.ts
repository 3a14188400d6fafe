import { useCallback, useSyncExternalStore } from 'react';
import { toDateKeyFromDate } from '../time/calendar';
import { MINUTE } from '../time/durations';
import { dateKeyIn } from '../time/timeZones';
import { onReturnToForeground } from './foreground';

const todayIn = (zone?: string) =>
  zone ? dateKeyIn(Date.now(), zone) : toDateKeyFromDate(Date.now());

/** The date, by the device's clock or that of a zone. It changes under whoever leaves a screen open. */
export function useToday(zone?: string): string {
  const subscribe = useCallback((listener: () => void) => onNewDay(listener, zone), [zone]);
  return useSyncExternalStore(subscribe, () => todayIn(zone));
}

/** Returns the function that ends it. */
export function onNewDay(listener: () => void, zone?: string): () => void {
  let known = todayIn(zone);
  const look = () => {
    const isNew = todayIn(zone) !== known;
    known = todayIn(zone);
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
