import type { ErrorHandler, UncaughtErrors } from './uncaughtErrors.types';

/** The browser itself writes the error to its console. */
let current: ErrorHandler = () => {};

window.addEventListener('error', event => current(event.error ?? event.message, true));
window.addEventListener('unhandledrejection', event => current(event.reason, false));

export const uncaughtErrors: UncaughtErrors = {
  getHandler: () => current,
  setHandler: handler => {
    current = handler;
  },
};
