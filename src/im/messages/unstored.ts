/**
 * Messages on their way into the database, which can take a moment, and those whose file is still
 * being uploaded. The app may end meanwhile: a note of each is kept beside the database, and the next
 * start sends what is left.
 */
import { StorageUtils } from '../../core/device/keyValue';
import { type OutgoingMessage, withCurrentPath } from './outgoingMessage';
import type { Peer } from './peer';

export interface Unstored {
  userId: string;
  peer: Peer;
  /** With its fingerprint, by which nobody takes it twice. */
  message: OutgoingMessage & { fingerprint: string };
  /** The sender was told so: it waits for them, and does not go out by itself. */
  hasFailed?: boolean;
}

const KEY = 'unstored-messages';
const waiting = new Map<string, Unstored>();

const save = () => StorageUtils.setObject(KEY, [...waiting.values()]);

export function noteUnstored(unstored: Unstored): void {
  waiting.set(unstored.message.fingerprint, unstored);
  void save();
}

/** When it is still the same attempt, and not stored. */
export function failUnstored(unstored: Unstored): void {
  if (waiting.get(unstored.message.fingerprint) !== unstored) return;
  noteUnstored({ ...unstored, hasFailed: true });
}

export function forgetUnstored(fingerprint: string): void {
  if (waiting.delete(fingerprint)) void save();
}

/** What an earlier start left behind for this user. To be asked for before anything is sent. */
export async function readUnstored(userId: string): Promise<Unstored[]> {
  const left = (await StorageUtils.getObject<Unstored[]>(KEY)) ?? [];
  return left
    .filter(({ message, ...of }) => of.userId === userId && !waiting.has(message.fingerprint))
    .map(({ message, ...of }) => ({ ...of, message: withCurrentPath(message) }));
}
