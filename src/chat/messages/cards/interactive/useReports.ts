import { useEffect, useEffectEvent, useRef } from 'react';
import type { CardAction } from './model';

/** A field also tells what is being typed in it, and when it is left. */
export type OnAction = (action: CardAction, field?: 'typed in' | 'left') => void;

/**
 * A field reports when it is left. On a phone neither a press on something else nor going back leaves
 * it: what stands in it is then reported first, and not again unless it is changed.
 */
export function useReports(report: ((action: CardAction) => void) | undefined) {
  const open = useRef<{ action: CardAction; isReported: boolean }>(undefined);
  const reportTyped = () => {
    if (open.current && !open.current.isReported) report?.(open.current.action);
  };
  const onLeave = useEffectEvent(reportTyped);
  useEffect(() => () => onLeave(), []);

  if (!report) return undefined;
  const onAction: OnAction = (action, field) => {
    const typed = open.current;
    if (field === 'typed in') {
      open.current = { action, isReported: false };
    } else if (field === 'left') {
      open.current = undefined;
      if (!typed?.isReported) report(action);
    } else {
      reportTyped();
      if (typed) typed.isReported = true;
      report(action);
    }
  };
  return onAction;
}
