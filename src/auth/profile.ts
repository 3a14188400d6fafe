/** The signed-in user's details: asked from the server, shown from the session, kept in the database. */
import { answers } from '../core/async/answers';
import { logWarn } from '../core/log';
import { rememberSession, type UserProfile, useAuthStore } from './authStore';
import { getJwtSubject } from './signInReply';
import { userApi } from './userApi';

/** Asks with the tokens that the session holds. */
export async function fetchProfile(): Promise<UserProfile> {
  const detail = await userApi.getUserDetail();
  const { accessToken } = useAuthStore.getState();
  // The IM server knows the user by the token's subject.
  const username = getJwtSubject(accessToken ?? '') ?? detail.username;
  return { ...detail, id: String(detail.id), username };
}

/** Null when nobody is signed in, or when the session changed before the answer came. */
export async function refreshUserProfile(): Promise<UserProfile | null> {
  if (!useAuthStore.getState().user) return null;
  const isSameSession = rememberSession();
  return profileAnswers.take(fetchProfile, profile => (isSameSession() ? keep(profile) : null));
}

/** For every change of the user's own details. */
export function updateOwnProfile(patch: Partial<UserProfile>): Promise<UserProfile | null> {
  profileAnswers.outdate();
  return keep(patch);
}

const profileAnswers = answers();

/** In the session and in the stored row. */
async function keep(patch: Partial<UserProfile>): Promise<UserProfile | null> {
  useAuthStore.getState().updateUser(patch);
  const { user } = useAuthStore.getState();
  if (user) await cacheProfile(user);
  return user;
}

/** The next start takes the details from here. Without the row the session's own still show. */
export async function cacheProfile(user: UserProfile): Promise<void> {
  try {
    await (await import('./accountTables')).storeProfile(user);
  } catch (error) {
    logWarn('[auth] Failed to cache authenticated user profile:', error);
  }
}
