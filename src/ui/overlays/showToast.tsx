import { useEffect, useId } from 'react';
import { create } from 'zustand';
import { Toast } from './Toast';

const LASTING = 10 * 60_000;

interface Toasts {
  /** Counts them, so that the same words twice run their time twice. */
  count: number;
  message: string;
  duration?: number;
  /** Dialogs and sheets cover the app, so each has a host; the latest one shows the toast. */
  hosts: readonly string[];
}

const useToasts = create<Toasts>()(() => ({ count: 0, message: '', hosts: [] }));

/** A short word that needs no answer. It outlasts the screen that said it. */
export const showToast = (message: string, duration?: number) =>
  useToasts.setState(({ count }) => ({ count: count + 1, message, duration }));

/**
 * For work that has no place of its own on the screen. It is told a second after `begin`, and until
 * `end`; another word takes its place.
 */
export function lastingToast(message: string) {
  let begun: ReturnType<typeof setTimeout> | undefined;
  let own: number | undefined;
  return {
    begin() {
      begun = setTimeout(() => {
        showToast(message, LASTING);
        own = useToasts.getState().count;
      }, 1000);
    },
    end() {
      clearTimeout(begun);
      if (useToasts.getState().count === own) useToasts.setState({ message: '' });
    },
  };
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
