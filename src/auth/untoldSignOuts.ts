/**
 * Sessions that were ended on this device while the server could not be told. Until it is, they
 * stand there, and their notifications are sent to this phone.
 */
import { coalesced } from '../core/async/coalesced';
import { oneAtATime } from '../core/async/oneAtATime';
import { logWarn } from '../core/log';
import { secureStore } from '../platform/storage/secureStore';
import { authTransport, isSessionEnded } from './http/authTransport';

const SERVICE = 'veyapp.auth.signouts';
const ACCOUNT = 'veyapp';
const RETRY = 30_000;

interface SignOut {
  refreshToken: string;
  registerId: string;
}

let hasUntold = true;

/** From here on the server will be told, also when the app is closed in the next instant. */
export async function keepSignOut(signOut: SignOut): Promise<void> {
  await change(untold => [...without(untold, signOut), signOut]).catch(error =>
    logWarn('[auth] Failed to keep a sign-out:', error),
  );
}

/** Whether the app was closed while it signed this session out. */
export const isUntold = async (refreshToken: string | null): Promise<boolean> =>
  (await change(untold => untold)).some(signOut => signOut.refreshToken === refreshToken);

/** Rejects when the server could not be told; then it is told later. */
export async function tellSignOut(signOut: SignOut, transport = authTransport): Promise<void> {
  await keepSignOut(signOut);
  await tell(signOut, transport);
}

/** Tries now, and again and again while something is left. Returns what ends that. */
export function keepTellingSignOuts(): () => void {
  void tellUntold();
  const timer = setInterval(() => hasUntold && tellUntold(), RETRY);
  return () => clearInterval(timer);
}

/** One that the server refuses holds up no other. */
const tellUntold = coalesced(async () => {
  const log = (error: unknown) =>
    logWarn('[auth] The server still does not know of a sign-out:', error);
  const untold = await change(stored => stored).catch(log);
  for (const signOut of untold ?? []) await tell(signOut, authTransport).catch(log);
});

async function tell(signOut: SignOut, transport: typeof authTransport): Promise<void> {
  await transport.logout(signOut.refreshToken, signOut.registerId).catch(error => {
    // It knows: the account is closed, or another phone has changed the password.
    if (!isSessionEnded(error)) throw error;
  });
  await change(untold => without(untold, signOut));
}

const without = (untold: SignOut[], { refreshToken }: SignOut) =>
  untold.filter(other => other.refreshToken !== refreshToken);

const inTurn = oneAtATime();

/** One after the other, so that none is overwritten. Resolves to what is stored afterwards. */
function change(apply: (untold: SignOut[]) => SignOut[]): Promise<SignOut[]> {
  return inTurn(async () => {
    const before: SignOut[] = JSON.parse((await secureStore.get(SERVICE))?.secret ?? '[]');
    const after = apply(before);
    hasUntold = after.length > 0;
    if (after !== before) {
      await (hasUntold
        ? secureStore.set(SERVICE, ACCOUNT, JSON.stringify(after))
        : secureStore.delete(SERVICE));
    }
    return after;
  });
}
