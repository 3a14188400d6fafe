import { LONGEST_MESSAGE, LONGEST_TEXT } from '../src/core/textLimits';

/**
 * How much may come from outside at once, in a request, a command or a frame. What goes beyond is
 * refused where it is read, so nothing behind that has to think of it. What carries a document, a
 * file or a whole message says there that it takes more.
 */
export interface Bounds {
  /** Bytes, of a request's body. */
  bytes: number;
  /** Characters, of each text. */
  text: number;
  /** Of each list, and members of each object. */
  items: number;
  /** Lists and objects within each other. What walks through them does so by calling itself. */
  depth: number;
}

const MB = 1024 * 1024;
export const USUAL: Bounds = { bytes: MB, text: LONGEST_TEXT, items: 5_000, depth: 32 };

/** For what brings a whole message, perhaps as JSON, in which a character can take six. */
export const MESSAGE: Bounds = { ...USUAL, bytes: 10 * MB, text: 6 * LONGEST_MESSAGE };

/** What was stored without such bounds may be too deep to be sent: then it counts as missing. */
export const sendable = <Value>(stored: Value): Value | undefined =>
  isWithin(stored, USUAL) ? stored : undefined;

/** Whether a value that was read from JSON keeps to them. */
export function isWithin(value: unknown, bounds: Omit<Bounds, 'bytes'>): boolean {
  if (typeof value === 'string') return value.length <= bounds.text;
  if (typeof value !== 'object' || value === null) return true;
  const parts: readonly unknown[] = Array.isArray(value) ? value : Object.values(value);
  const inner = { ...bounds, depth: bounds.depth - 1 };
  return inner.depth >= 0 && parts.length <= bounds.items && parts.every(it => isWithin(it, inner));
}
