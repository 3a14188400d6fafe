/**
 * Brings the connection of the signed-in user up and keeps it so: connected, logged in, and caught
 * up with the server. A lost connection is renewed by the manager itself; what fails on an open one
 * is tried again here.
 */

import { InvalidSessionError } from '../../auth/sessionManager';
import { latest } from '../../core/async/latest';
import { logDebug, logError, logWarn } from '../../core/log';
import type { TCPConnectionManager } from './connection';
import type { Clock } from './dependencies';

const FIRST_RETRY = 1000;
const LAST_RETRY = 60_000;

/** What the connection needs of the signed-in user. */
export interface Account {
  /** Empty while the user can't be online. */
  userId(): string;
  accessToken(options: { force: boolean }): Promise<string>;
  /** The sync cursor belongs to one user, and so does what the database shows. */
  bindCursor(userId: string): Promise<void>;
  syncDelta(): Promise<void>;
  /** Everything else that may have changed while the user was offline. */
  catchUp(): void;
}

export class Readiness {
  private run?: Promise<void>;
  /** A run that outlives its connection changes nothing any more. */
  private readonly runs = latest();
  private readyUserId = '';
  private isTokenRefused = false;
  private retryDelay = FIRST_RETRY;
  private cancelRetry = () => {};

  constructor(
    private readonly manager: TCPConnectionManager,
    private readonly account: Account,
    private readonly clock: Clock,
  ) {
    manager.on('stateChange', state => {
      logDebug(`[TCP] Connection state: ${state}`);
      if (state === 'connected') void this.ensureReady();
      else if (state !== 'connecting') this.forget();
    });
    manager.on('reconnectFailed', () => {
      logWarn(
        '[TCP] Reconnect failed after max attempts, will retry when app returns to foreground',
      );
      this.retryDelay = LAST_RETRY;
      this.retryLater();
    });
  }

  /** Callers share one run. Never rejects: a failure is logged and tried again where that helps. */
  async ensureReady(): Promise<void> {
    const userId = this.account.userId();
    if (!userId || (this.manager.isLoggedIn && this.readyUserId === userId)) return;
    if (!this.run) {
      this.cancelRetry();
      const run = this.bringUp(userId)
        .catch(error => this.handleFailure(error))
        .finally(() => {
          if (this.run === run) this.run = undefined;
        });
      this.run = run;
    }
    await this.run;
  }

  /** The connection is gone. */
  private forget(): void {
    this.runs.cancel();
    this.run = undefined;
    this.readyUserId = '';
    this.cancelRetry();
  }

  private async bringUp(userId: string): Promise<void> {
    const { manager, account } = this;
    const isCurrent = this.runs.begin();
    // The database belongs to this user also while the server is out of reach.
    await Promise.all([account.bindCursor(userId), manager.connect()]);
    const token = await account.accessToken({ force: this.isTokenRefused });
    if (!isCurrent()) return;
    try {
      await manager.login(userId, token);
      this.isTokenRefused = false;
    } catch (error) {
      // A connection that stays open has answered: it does not take this token.
      this.isTokenRefused = manager.isConnected();
      throw error;
    }
    logDebug('[TCP] Logged in successfully');
    manager.syncSessions('0');
    await account.syncDelta();
    if (!isCurrent()) return;
    this.readyUserId = userId;
    this.retryDelay = FIRST_RETRY;
    account.catchUp();
  }

  private handleFailure(error: unknown): void {
    const isSignedOut = error instanceof InvalidSessionError;
    if (isSignedOut || this.isTokenRefused) logError('[TCP] ready failed:', error);
    else logWarn('[TCP] ready failed:', error);
    if (!isSignedOut && this.manager.isConnected()) this.retryLater();
  }

  private retryLater(): void {
    this.cancelRetry();
    this.cancelRetry = this.clock.after(this.retryDelay, () => void this.ensureReady());
    this.retryDelay = Math.min(this.retryDelay * 2, LAST_RETRY);
  }
}
