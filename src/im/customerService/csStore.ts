/** The user's customer-service session and the ratings they gave. Nothing of it is stored. */
import { create } from 'zustand';
import { registerSignOutStep } from '../../auth/signOut';
import { answers } from '../../core/async/answers';
import { logWarn } from '../../core/log';
import { CS_STATUS, type CsSession, csApi, readCsSession } from './csApi';

/** The bot's user id when the server names no other. */
export const CS_BOT_USERNAME = 'bot_cs';

interface CsState extends Omit<CsSession, 'sessionId' | 'rating'> {
  /** Null without a session. */
  sessionId: number | null;
  /** By session. */
  ratings: Readonly<Record<number, number>>;
  /** A session is being opened. */
  entering: boolean;
}

interface CsStore extends CsState {
  /** Takes the server's view; null when it has no session for the user. */
  apply(session: CsSession | null): void;
  /** What the server pushes, in any order: an older session brings only its rating. */
  applyPush(payload: unknown): void;
  rememberRating(sessionId: number, rating: number): void;
  /**
   * Opens a session. Resolves to the user id to chat with; to null when no session can be had, or
   * while one is being opened.
   */
  entry(): Promise<string | null>;
  /** Asks how the session stands. Never rejects. */
  refresh(): Promise<void>;
  isCsPeer(userId: string): boolean;
  /** Resolves to whether a person was asked for. */
  handoff(): Promise<boolean>;
  /** Resolves to whether the session ended. */
  close(): Promise<boolean>;
  /** The ratings stay. */
  reset(): void;
}

const NO_SESSION = {
  sessionId: null,
  status: null,
  botUsername: CS_BOT_USERNAME,
  botName: '',
  botAvatar: '',
  agentUsername: '',
  agentName: '',
  agentAvatar: '',
};

const INITIAL_CS_STATE: CsState = { ...NO_SESSION, ratings: {}, entering: false };

const sessionAnswers = answers();

export const useCsStore = create<CsStore>()((set, get) => ({
  ...INITIAL_CS_STATE,

  apply(session) {
    sessionAnswers.outdate();
    if (!session) return set(NO_SESSION);
    const { rating, ...fields } = session;
    set({ ...fields, botUsername: fields.botUsername || CS_BOT_USERNAME });
    if (rating !== undefined) get().rememberRating(session.sessionId, rating);
  },

  applyPush(payload) {
    const session = readCsSession(payload);
    if (!session) return;
    const { sessionId, apply, rememberRating } = get();
    if (sessionId === null || session.sessionId >= sessionId) apply(session);
    else if (session.rating !== undefined) rememberRating(session.sessionId, session.rating);
  },

  rememberRating: (sessionId, rating) =>
    set(({ ratings }) => ({ ratings: { ...ratings, [sessionId]: rating } })),

  async entry() {
    if (get().entering) return null;
    set({ entering: true });
    try {
      get().apply(await csApi.entry());
      const { sessionId, botUsername } = get();
      return sessionId === null ? null : botUsername;
    } finally {
      set({ entering: false });
    }
  },

  refresh: () =>
    sessionAnswers
      .take(csApi.currentSession, get().apply)
      .catch(error => logWarn('[cs] Refresh failed:', error)),

  isCsPeer: userId => userId === get().botUsername,

  async handoff() {
    const session = await csApi.handoff();
    if (session) get().apply(session);
    return session !== null;
  },

  async close() {
    const { sessionId } = get();
    if (sessionId === null) return false;
    try {
      await csApi.close(sessionId);
    } catch {
      return false;
    }
    // Meanwhile a new session may have begun.
    if (get().sessionId === sessionId) {
      sessionAnswers.outdate();
      set({ status: CS_STATUS.CLOSED });
    }
    return true;
  },

  reset: () => set({ ...NO_SESSION, entering: false }),
}));

registerSignOutStep('客服', () => useCsStore.setState(INITIAL_CS_STATE));
