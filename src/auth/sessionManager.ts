/** Keeps the access token valid: renews it in time, once for all who ask, and ends a dead session. */

import { hasPrivacyConsent } from '../core/device/privacyConsent';
import { getPushRegisterId, pushService } from '../core/device/push';
import { device } from '../platform/system/device';
import { type AuthSession, useAuthStore } from './authStore';
import { authTransport, isSessionEnded, type WorkspaceTarget } from './http/authTransport';
import { clearLocalAuth } from './signOut';
import { isUntold, keepSignOut, tellSignOut } from './untoldSignOuts';
import { takeRenewal } from './workspace/takeRenewal';

/** The session can't be renewed any more: the user has to sign in again. */
export class InvalidSessionError extends Error {
  override name = 'InvalidSessionError';

  constructor(message = '登录凭证已失效') {
    super(message);
  }
}

/** A token with no more time left than this is renewed before it is used. */
const RENEW_BEFORE = 120_000;
/** On a phone whose clock is hours fast each token looks due when it comes, and is used for so long. */
const USED_ANYWAY = 30 * 60_000;
/** Nothing shows before the session is known. On a slow network the renewal goes on behind the app. */
const PATIENCE = 3_000;

interface Renewal {
  /** Names the session: after a new sign-in nobody may get the old one's result. */
  refreshToken: string;
  result: Promise<AuthSession>;
}

/** The session that is being ended on purpose, and whether another has taken its place. */
interface Replacement {
  refreshToken: string | null;
  isDone: Promise<boolean>;
}

class AuthSessionManager {
  private renewal: Renewal | null = null;
  private replacement: Replacement | null = null;
  private cameDue = { accessToken: '', at: 0 };

  constructor(
    private readonly now: () => number,
    private readonly transport: typeof authTransport,
  ) {}

  needsRefresh(): boolean {
    const { accessToken, accessTokenExpiresAt } = useAuthStore.getState();
    const { cameDue } = this;
    if (accessToken === cameDue.accessToken && this.now() < cameDue.at + USED_ANYWAY) return false;
    return !accessTokenExpiresAt || this.isDue(accessTokenExpiresAt);
  }

  private isDue = (expiresAt: number) => expiresAt - this.now() <= RENEW_BEFORE;

  hasCompleteSession(): boolean {
    const state = useAuthStore.getState();
    return Boolean(
      state.isAuthenticated &&
        state.user &&
        state.accessToken &&
        state.refreshToken &&
        state.accessTokenExpiresAt &&
        state.refreshTokenExpiresAt,
    );
  }

  /** Rejects with `InvalidSessionError` when the user has to sign in again. */
  async getValidAccessToken({ force = false } = {}): Promise<string> {
    const { accessToken, refreshToken } = useAuthStore.getState();
    if (!refreshToken) throw new InvalidSessionError();
    if (accessToken && !force && !this.needsRefresh()) return accessToken;
    return (await this.refresh()).accessToken;
  }

  /** Calls that overlap share one request. */
  async refresh(): Promise<AuthSession> {
    const { refreshToken } = useAuthStore.getState();
    if (!refreshToken) throw new InvalidSessionError();
    if (this.renewal?.refreshToken === refreshToken) return this.renewal.result;
    return this.renew(refreshToken, {}, takeRenewal);
  }

  /**
   * Renews the session for another workspace. `accept` takes the result into the store; it is not
   * called when the session has changed meanwhile.
   */
  async switchWorkspace(
    target: WorkspaceTarget,
    accept: (session: AuthSession) => void,
  ): Promise<void> {
    // Each renewal replaces the refresh token, so whoever is using it finishes first.
    while (this.renewal) await this.renewal.result.catch(() => {});
    const { refreshToken } = useAuthStore.getState();
    if (!refreshToken) throw new InvalidSessionError();
    await this.renew(refreshToken, target, accept);
  }

  /**
   * For work that ends the session and signs in anew. A request that meets the ended session
   * meanwhile waits for the new one, where it would else sign the phone out.
   */
  async replaceSession(work: () => Promise<void>): Promise<void> {
    const { refreshToken } = useAuthStore.getState();
    const working = work();
    this.replacement = {
      refreshToken,
      isDone: working.then(
        () => true,
        () => false,
      ),
    };
    await working.finally(() => {
      this.replacement = null;
    });
  }

  /** Clears or renews the session found at start. Without a network it stays as it is. */
  async bootstrap(): Promise<void> {
    const { isAuthenticated, refreshToken, setBootstrapComplete } = useAuthStore.getState();
    const openApp = () => setBootstrapComplete(true);
    const patience = setTimeout(openApp, PATIENCE);
    try {
      if (isAuthenticated || refreshToken) {
        const isOver =
          !this.hasCompleteSession() ||
          // An iPhone keeps the session when the app is deleted, and the phone may be another's by now.
          (device.os === 'ios' && !(await hasPrivacyConsent())) ||
          (await isUntold(refreshToken));
        if (isOver) await clearLocalAuth();
        else if (this.needsRefresh()) await this.refresh();
      }
    } catch {
      // The next request tries again.
    } finally {
      clearTimeout(patience);
      openApp();
    }
  }

  /** Signs out on this device in any case; rejects afterwards when the server could not be told yet. */
  async logout(): Promise<void> {
    const { refreshToken } = useAuthStore.getState();
    const tell = async () => {
      const registerId = await getPushRegisterId();
      pushService.stopPush();
      if (refreshToken) await tellSignOut({ refreshToken, registerId }, this.transport);
    };
    // Before it shows here, and the person closes the app.
    if (refreshToken) await keepSignOut({ refreshToken, registerId: '' });
    // Side by side: the answer can take half a minute, and the app may be closed meanwhile.
    const [told] = await Promise.allSettled([tell(), clearLocalAuth()]);
    if (told.status === 'rejected') throw told.reason;
  }

  private renew(
    refreshToken: string,
    target: WorkspaceTarget,
    accept: (session: AuthSession) => void,
  ): Promise<AuthSession> {
    const result = this.exchangeTokens(refreshToken, target, accept).finally(() => {
      if (this.renewal === renewal) this.renewal = null;
    });
    const renewal = { refreshToken, result };
    this.renewal = renewal;
    return result;
  }

  private async exchangeTokens(
    refreshToken: string,
    target: WorkspaceTarget,
    accept: (session: AuthSession) => void,
  ): Promise<AuthSession> {
    const isCurrent = () => useAuthStore.getState().refreshToken === refreshToken;
    try {
      const session = await this.transport.refresh(refreshToken, target);
      const { accessToken, accessTokenExpiresAt } = session;
      if (this.isDue(accessTokenExpiresAt)) this.cameDue = { accessToken, at: this.now() };
      if (isCurrent()) accept(session);
      return session;
    } catch (error) {
      if (!isSessionEnded(error)) throw error;
      const { replacement } = this;
      const isReplaced = replacement?.refreshToken === refreshToken && (await replacement.isDone);
      if (isReplaced) return this.refresh();
      if (isCurrent()) await clearLocalAuth();
      throw new InvalidSessionError();
    }
  }
}

export const createAuthSessionManager = ({
  now = () => Date.now(),
  transport = authTransport,
} = {}) => new AuthSessionManager(now, transport);

export const authSessionManager = createAuthSessionManager();
