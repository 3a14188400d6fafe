import { useEffect, useId } from 'react';
import { create } from 'zustand';
import { Toast } from './Toast';

interface Toasts {
  /** Counts them, so that the same words twice run their time twice. */
  count: number;
  message: string;
  /** Dialogs and sheets cover the app, so each has a host; the latest one shows the toast. */
  hosts: readonly string[];
}

const useToasts = create<Toasts>()(() => ({ count: 0, message: '', hosts: [] }));

/** A short word that needs no answer. It outlasts the screen that said it. */
export const showToast = (message: string) =>
  useToasts.setState(({ count }) => ({ count: count + 1, message }));

export function ToastHost() {
  const id = useId();
  const { count, message, hosts } = useToasts();
  useEffect(() => {
    useToasts.setState(({ hosts }) => ({ hosts: [...hosts, id] }));
    return () => useToasts.setState(({ hosts }) => ({ hosts: hosts.filter(host => host !== id) }));
  }, [id]);
  return (
    <Toast
      key={count}
      visible={message !== '' && hosts.at(-1) === id}
      message={message}
      onHide={() => useToasts.setState({ message: '' })}
    />
  );
}
