import { Emitter } from './async/emitter';

/** What a finished page of server messages says of its conversation. */
export interface MessageSyncMeta {
  direction: 'LATEST' | 'BEFORE' | 'AFTER';
  friendId: string | null;
  groupId: string | null;
  oldestMsgSeq: string | null;
  newestMsgSeq: string | null;
  hasMoreBefore: boolean;
  hasMoreAfter: boolean;
}

/** The app-wide announcements that stored data changed: screens read the database again. */
export const syncEmitter = new Emitter<{
  /** Somebody signed out, or another person took their place. */
  accountChanged: [];
  dbInitialized: [];
  sessionsChanged: [];
  messagesChanged: [];
  /** An own message that never went out is gone from the database. */
  messageWithdrawn: [fingerprint: string];
  messageSyncComplete: [conversationKey: string, meta: MessageSyncMeta];
  /** The device has a network again, or the server has been reached: what had failed may come now. */
  backOnline: [];
}>();
