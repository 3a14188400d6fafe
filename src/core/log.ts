/**
 * Log lines with a bracketed tag, as in "[App] Init failed:". Secrets are never passed in. Lines of
 * `logError` also reach the server, through the error reporter.
 */
export function logDebug(tag: string, ...details: unknown[]): void {
  console.debug(tag, ...details);
}

export function logWarn(tag: string, error?: unknown): void {
  console.warn(tag, ...detail(error));
}

export function logError(tag: string, error?: unknown): void {
  console.error(tag, ...detail(error));
}

/** For `catch`, where a screen shows the failure and the log says what failed. */
export const logAndThrow =
  (tag: string) =>
  (error: unknown): never => {
    logWarn(tag, error);
    throw error;
  };

const detail = (error: unknown) => (error === undefined ? [] : [formatLogError(error)]);

/** Errors carry requests with their headers, so only what names the failure is taken over. */
export function formatLogError(error: unknown): unknown {
  if (error instanceof Error) return { name: error.name, message: error.message };
  if (typeof error !== 'object' || error === null) return String(error);
  const [message, name, code] = [read(error, 'message'), read(error, 'name'), read(error, 'code')];
  return {
    message: isFilled(message) ? message : Object.prototype.toString.call(error),
    ...(isFilled(name) && { name }),
    ...((typeof code === 'string' || typeof code === 'number') && { code }),
  };
}

const isFilled = (value: unknown) => typeof value === 'string' && value !== '';

function read(from: object, member: string): unknown {
  try {
    return Reflect.get(from, member);
  } catch {
    return undefined;
  }
}
