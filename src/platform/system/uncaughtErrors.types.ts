export type ErrorHandler = (error: unknown, isFatal?: boolean) => void;

/** The process-wide handler of errors that nobody caught. */
export interface UncaughtErrors {
  getHandler(): ErrorHandler | undefined;
  setHandler(handler: ErrorHandler): void;
}
