import { useRef } from 'react';
import type { CardAction } from './model';

/** A field also tells what is being typed in it, and when it is left. */
export type OnAction = (action: CardAction, field?: 'typed in' | 'left') => void;

/**
 * A field reports when it is left. On a phone a press on something else doesn't leave it: what stands
 * in it is then reported first, and not again unless it is changed.
 */
export function useReports(report: ((action: CardAction) => void) | undefined) {
  const open = useRef<{ action: CardAction; isReported: boolean }>(undefined);
  if (!report) return undefined;
  const onAction: OnAction = (action, field) => {
    const typed = open.current;
    if (field === 'typed in') {
      open.current = { action, isReported: false };
    } else if (field === 'left') {
      open.current = undefined;
      if (!typed?.isReported) report(action);
    } else {
      if (typed && !typed.isReported) report(typed.action);
      if (typed) typed.isReported = true;
      report(action);
    }
  };
  return onAction;
}
