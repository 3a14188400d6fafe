/**
 * Who is signed in, with which tokens, in which company. What asks the server for any of it stands
 * in workspace.ts (companies) and profile.ts (the user's details).
 */
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { StorageUtils } from '../core/device/keyValue';
import { syncEmitter } from '../core/events';
import { logError, logWarn } from '../core/log';
import { asFields, asText, isFields } from '../core/read';
import { secureAuthStorage } from './secureAuthStorage';
import {
  atCompany,
  type CurrentWorkspace,
  isSameWorkspace,
  type WorkspaceNews,
  workspaceAfter,
} from './workspace/currentWorkspace';

/** The user's details as the server gives them, every member kept. */
export interface UserProfile {
  id: string;
  /** The IM id: the subject of the access token. */
  username?: string | null;
  name?: string | null;
  nickname?: string | null;
  avatar?: string | null;
  phone?: string | null;
  email?: string | null;
  account?: string | null;
  gender?: string | null;
  /** "YYYY-MM-DD". */
  birthday?: string | null;
}

/** A company that the user belongs to. It is the current one when its id is the workspace's. */
export interface CompanySummary {
  id: string | number;
  name: string;
}

/** What the server gives at sign-in and with each renewal. */
export interface AuthSession extends WorkspaceNews {
  accessToken: string;
  refreshToken: string;
  /** Epoch milliseconds. */
  accessTokenExpiresAt: number;
  refreshTokenExpiresAt: number;
}

interface Persisted {
  isAuthenticated: boolean;
  user: UserProfile | null;
  accessToken: string | null;
  refreshToken: string | null;
  accessTokenExpiresAt: number | null;
  refreshTokenExpiresAt: number | null;
  workspace: CurrentWorkspace;
  companies: CompanySummary[];
}

interface AuthStore extends Persisted {
  /** The stored session has been read, successfully or not. */
  _hasHydrated: boolean;
  /** The session found at start has been renewed or cleared where it had to be. */
  _bootstrapComplete: boolean;

  /** Signs in, with the tokens held unless others are given. The workspace begins anew. */
  setSession(user: UserProfile, session: Partial<AuthSession>): void;
  /** Takes renewed tokens; the user stays. */
  replaceSession(session: Partial<AuthSession>): void;
  /** Signs out on this device. The whole clean-up is `clearLocalAuth`. */
  clearSession(reason?: string): void;
  setHydrated(isHydrated: boolean): void;
  setBootstrapComplete(isComplete: boolean): void;
  /** Without effect while nobody is signed in. For edits there is `updateOwnProfile`. */
  updateUser(patch: Partial<UserProfile>): void;
}

const SIGNED_OUT: Persisted = {
  isAuthenticated: false,
  user: null,
  accessToken: null,
  refreshToken: null,
  accessTokenExpiresAt: null,
  refreshTokenExpiresAt: null,
  workspace: atCompany(),
  companies: [],
};

const STORAGE_KEY = 'auth-storage';
/** Version 0 held the members of the workspace side by side, and the user's id as the server wrote it. */
const STORED_VERSION = 1;
const sessionStorage = secureAuthStorage<Persisted>(state => state.refreshToken !== null);

/** Resolves when this device holds no session any more, rejects when it may still hold one. */
export const deleteStoredSession = () => sessionStorage.removeItem();

export const useAuthStore = create<AuthStore>()(
  persist(
    (set, get) => ({
      ...SIGNED_OUT,
      _hasHydrated: false,
      _bootstrapComplete: false,

      setSession(user, session) {
        const before = get();
        set(signedIn(before, user, session));
        if (before.user && before.user.id !== user.id) syncEmitter.emit('accountChanged');
      },
      replaceSession: session => set(held => merge(held, session)),
      clearSession(reason = 'unspecified') {
        logWarn('[auth] Clearing session:', reason);
        set(SIGNED_OUT);
        syncEmitter.emit('accountChanged');
      },
      setHydrated: _hasHydrated => set({ _hasHydrated }),
      setBootstrapComplete: _bootstrapComplete => set({ _bootstrapComplete }),
      updateUser: patch => set(({ user }) => ({ user: user && { ...user, ...patch } })),
    }),
    {
      name: STORAGE_KEY,
      storage: sessionStorage,
      partialize: persistedOf,
      version: STORED_VERSION,
      migrate: readVersion0,
      onRehydrateStorage: store => (_, error) => {
        if (error) logError('[auth] Failed to read the session:', error);
        store.setHydrated(true);
        // Older versions kept the session where every backup could read it.
        StorageUtils.remove(STORAGE_KEY);
      },
    },
  ),
);

/** As `setSession`, but stored before anybody sees it: an app that ends in the next instant keeps it. */
export async function storeSession(user: UserProfile, session: Partial<AuthSession>) {
  const held = useAuthStore.getState();
  const state = { ...persistedOf(held), ...signedIn(held, user, session) };
  await sessionStorage.setItem(STORAGE_KEY, { state, version: STORED_VERSION });
  held.setSession(user, session);
}

/**
 * Says later whether still the same person works in the same company: an answer that was asked for
 * by one session must not change the next.
 */
export function rememberSession(): () => boolean {
  const before = useAuthStore.getState();
  return () => {
    const now = useAuthStore.getState();
    return now.user?.id === before.user?.id && isSameWorkspace(now.workspace, before.workspace);
  };
}

/** The same for the person alone. */
export function rememberUser(): () => boolean {
  const before = useAuthStore.getState().user?.id;
  return () => useAuthStore.getState().user?.id === before;
}

function persistedOf({ _hasHydrated, _bootstrapComplete, ...state }: AuthStore): Persisted {
  return state;
}

const signedIn = (before: Persisted, user: UserProfile, session: Partial<AuthSession>) => ({
  isAuthenticated: true,
  user,
  companies: [],
  ...merge({ ...before, workspace: atCompany() }, session),
});

/** What a session leaves out stays as held. */
const merge = (held: Persisted, session: Partial<AuthSession>): Partial<Persisted> => ({
  accessToken: session.accessToken ?? held.accessToken,
  refreshToken: session.refreshToken ?? held.refreshToken,
  accessTokenExpiresAt: session.accessTokenExpiresAt ?? held.accessTokenExpiresAt,
  refreshTokenExpiresAt: session.refreshTokenExpiresAt ?? held.refreshTokenExpiresAt,
  workspace: workspaceAfter(held.workspace, session),
});

function readVersion0(stored: unknown): Persisted {
  const { user, saasToken, tenantId, companyId, workspaceMode, ...others } = asFields(stored);
  const workspace = workspaceAfter(atCompany(), {
    saasToken: asText(saasToken),
    saasTenantId: asText(tenantId),
    saasCompanyId: asText(companyId),
    workspaceMode: workspaceMode === 'PERSONAL' ? workspaceMode : undefined,
  });
  const person = isFields(user) ? { ...user, id: asText(user.id) ?? '' } : null;
  return { ...SIGNED_OUT, ...others, user: person, workspace };
}
