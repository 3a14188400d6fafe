import type { ErrorHandler, UncaughtErrors } from './uncaughtErrors.types';

declare const ErrorUtils: {
  getGlobalHandler(): ErrorHandler | undefined;
  setGlobalHandler(handler: ErrorHandler): void;
};

export const uncaughtErrors: UncaughtErrors = {
  getHandler: () => ErrorUtils.getGlobalHandler(),
  setHandler: handler => ErrorUtils.setGlobalHandler(handler),
};
