import { extractPureUserId } from '../core/ids';
import { useAuthStore } from './authStore';

/** The signed-in user's IM id without device suffix; empty while nobody is signed in. */
export function ownUserId(): string {
  const { user } = useAuthStore.getState();
  return extractPureUserId(user?.username || user?.id);
}

/** Others name the user by any of the three, perhaps with one of their devices behind it. */
export function isOwnId(id: string, user = useAuthStore.getState().user): boolean {
  const ownIds = [user?.id, user?.username, user?.phone].map(own => extractPureUserId(own));
  return id !== '' && ownIds.includes(extractPureUserId(id));
}

/** As the main server names the signed-in user in its records. */
export const useOwnUsername = (): string =>
  useAuthStore(({ user }) => user?.username || user?.id || '');
