import { extractPureUserId } from '../core/ids';
import { useAuthStore } from './authStore';

/** The signed-in user's IM id without device suffix; empty while nobody is signed in. */
export function ownUserId(): string {
  const { user } = useAuthStore.getState();
  return extractPureUserId(user?.username || user?.id);
}

/** As the main server names the signed-in user in its records. */
export const useOwnUsername = (): string =>
  useAuthStore(({ user }) => user?.username || user?.id || '');
