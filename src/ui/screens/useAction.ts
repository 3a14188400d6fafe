import { useCallback, useEffect, useRef, useState } from 'react';
import { rememberUser } from '../../auth/authStore';
import { InvalidSessionError } from '../../auth/sessionManager';
import { explainWriteFailure } from '../../core/diskFull';
import { explain } from '../../core/errors';
import { logWarn } from '../../core/log';
import { showAlert } from '../../platform/dialogs/alert';
import { showToast, withNotice } from '../overlays/showToast';

/** Milliseconds. The second of two quick taps comes before anybody has seen what the first has moved. */
const DOUBLE_TAP = 300;
let rowTakenAt = Number.NEGATIVE_INFINITY;

interface Outcomes<Args extends unknown[], Result> {
  /** The alert's text, unless the server has refused in words of its own. */
  failure: string;
  failureTitle?: string;
  /** Then `run` does nothing, whichever way it is asked: a key knows nothing of a greyed button. */
  disabled?: boolean;
  /** No button shows that it runs: a toast says so when it takes longer than a moment. */
  hasNotice?: boolean;
  /** Which of several is meant, as a row of a list. The others don't wait for it. */
  itemOf?(...args: Args): unknown;
  /** Its row leaves the list: the second half of a double tap was not meant for the next one. */
  takesRow?: boolean;
  /** In place of the alert, for a form that has a line for it. */
  onFailure?(sentence: string, error: unknown): void;
  /** Navigates or tells: it is left out when the screen has closed meanwhile. */
  onDone?(result: Result, ...args: Args): void;
}

/**
 * What a button asks of a server: one at a time, busy meanwhile, an alert when it fails. What must
 * happen even after the screen has closed (a store, the cache) belongs in `act`.
 */
export function useAction<Args extends unknown[], Result>(
  act: (...args: Args) => Promise<Result>,
  outcomes: Outcomes<Args, Result>,
) {
  const {
    failure,
    failureTitle,
    disabled = false,
    hasNotice,
    itemOf,
    takesRow = false,
    onFailure,
    onDone,
  } = outcomes;
  const isOpen = useIsOpen();
  const [isBusy, setIsBusy] = useState(false);
  // Two presses can come before the next drawing.
  const [running] = useState(() => new Set<unknown>());

  /** Resolves to whether it was done; a failure has been told by then. */
  const run = async (...args: Args): Promise<boolean> => {
    const item = itemOf?.(...args);
    if (running.has(item) || disabled) return false;
    if (takesRow) {
      const now = performance.now();
      if (now - rowTakenAt < DOUBLE_TAP) return false;
      rowTakenAt = now;
    }
    running.add(item);
    setIsBusy(true);
    const isSameUser = rememberUser();
    let result: Result;
    try {
      result = await (hasNotice ? withNotice(act(...args)) : act(...args));
    } catch (error) {
      logWarn(failure, error);
      // What somebody has begun ends with their sign-out, and is not for the next person to read. Whom
      // the server has signed out by this very request still waits for it.
      if (!isSameUser() && !(error instanceof InvalidSessionError)) return false;
      const sentence = explain(error, explainWriteFailure(error, failure));
      // Elsewhere "请稍后重试" alone wouldn't tell what has failed; "头像修改失败" does.
      const isNamed = !failureTitle || (sentence === failure && /失败|无法/.test(failure));
      if (!isOpen()) showToast(isNamed ? sentence : `${failureTitle}：${sentence}`);
      else if (onFailure) onFailure(sentence, error);
      else showAlert(failureTitle ?? '提示', sentence);
      return false;
    } finally {
      running.delete(item);
      setIsBusy(running.size > 0);
    }
    if (isOpen()) onDone?.(result, ...args);
    return true;
  };
  return { run, isBusy };
}

/** Ask after an `await`: a late answer must neither navigate nor alert on another screen. */
export function useIsOpen(): () => boolean {
  const isMounted = useRef(true);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  return useCallback(() => isMounted.current, []);
}
