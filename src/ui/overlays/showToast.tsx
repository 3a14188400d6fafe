import { useEffect, useId } from 'react';
import { create } from 'zustand';
import { Toast } from './Toast';

const LASTING = 10 * 60_000;
/** Milliseconds that a sign takes to read. */
const PER_SIGN = 150;
const SHORTEST = 1500;

interface Toasts {
  /** Counts them, so that the same words twice run their time twice. */
  count: number;
  message: string;
  duration?: number;
  /** Dialogs and sheets cover the app, so each has a host; the latest one shows the toast. */
  hosts: readonly string[];
}

const useToasts = create<Toasts>()(() => ({ count: 0, message: '', hosts: [] }));

/** A short word that needs no answer. It outlasts the screen that said it, and stays until it is read. */
export const showToast = (
  message: string,
  duration = Math.max(SHORTEST, message.length * PER_SIGN),
) => useToasts.setState(({ count }) => ({ count: count + 1, message, duration }));

/**
 * For work that has no place of its own on the screen. It is told some time after `begin`, by default
 * a second, and until `end`; another word takes its place.
 */
export function lastingToast(message: string, delay = 1000) {
  let begun: ReturnType<typeof setTimeout> | undefined;
  let own: number | undefined;
  return {
    begin() {
      begun = setTimeout(() => {
        showToast(message, LASTING);
        own = useToasts.getState().count;
      }, delay);
    },
    end() {
      clearTimeout(begun);
      if (useToasts.getState().count === own) useToasts.setState({ message: '' });
    },
  };
}

/** For what a tap has begun where no button can show that it runs. */
export function withNotice<Result>(
  work: Promise<Result>,
  message = '正在处理…',
  delay?: number,
): Promise<Result> {
  const { begin, end } = lastingToast(message, delay);
  begin();
  return work.finally(end);
}

export function ToastHost() {
  const id = useId();
  const { count, message, duration, hosts } = useToasts();
  useEffect(() => {
    useToasts.setState(({ hosts }) => ({ hosts: [...hosts, id] }));
    return () => useToasts.setState(({ hosts }) => ({ hosts: hosts.filter(host => host !== id) }));
  }, [id]);
  return (
    <Toast
      key={count}
      visible={message !== '' && hosts.at(-1) === id}
      message={message}
      duration={duration}
      onHide={() => useToasts.setState({ message: '' })}
    />
  );
}
