/** Keeps the signed-in session in the device's secure store, as its one credential. */
import type { StorageValue } from 'zustand/middleware';
import { oneAtATime } from '../core/async/oneAtATime';
import { logError } from '../core/log';
import { secureStore } from '../platform/storage/secureStore';

const SERVICE = 'veyapp.auth.session';
const ACCOUNT = 'veyapp';

/** For a persisted store. `isWorthKeeping` says whether there is a session: without one nothing is stored. */
export function secureAuthStorage<State>(isWorthKeeping: (state: State) => boolean) {
  /** What the secure store holds, as far as is known. */
  let stored: string | null = null;
  // One write after the other: an overtaken one would bring a cleared session back.
  const inTurn = oneAtATime();

  const write = (secret: string | null): Promise<void> => {
    stored = secret;
    return inTurn(() =>
      secret === null ? secureStore.delete(SERVICE) : secureStore.set(SERVICE, ACCOUNT, secret),
    );
  };

  return {
    async getItem(): Promise<StorageValue<State> | null> {
      const credential = await secureStore.get(SERVICE);
      if (!credential) return null;
      stored = credential.secret;
      return JSON.parse(credential.secret);
    },
    async setItem(_: string, value: StorageValue<State>): Promise<void> {
      const secret = isWorthKeeping(value.state) ? JSON.stringify(value) : null;
      // Nothing known and nothing to keep: after a failed read the stored session stays as it is.
      if (secret === stored) return;
      await write(secret).catch(error => logError('[auth] Failed to store the session:', error));
    },
    removeItem: () => write(null),
  };
}
