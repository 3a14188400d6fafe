/**
 * The messages of a conversation while screens show it: one stretch without a gap, from the newest
 * message to the oldest that was asked for. It follows the database and is read again whenever that
 * has changed.
 */

import { ownUserId } from '../../auth/ownUser';
import { coalesced } from '../../core/async/coalesced';
import { syncEmitter } from '../../core/events';
import { compareDecimal } from '../../core/ids';
import { logError, logWarn } from '../../core/log';
import type { MessageExtra } from '../../core/messages/kinds';
import { getGlobalTCPManager } from '../../im/connection/coordinator';
import { applyRecall } from '../../im/handlers/messages';
import { useMessageStore } from '../../im/messages/messageStore';
import type { OutgoingMessage } from '../../im/messages/outgoingMessage';
import { type Peer, withoutDevice } from '../../im/messages/peer';
import { sendMessage } from '../../im/messages/sendMessage';
import { sendMediaMessage, uploadOf } from '../../media/upload/sendMedia';
import type { MessageRow } from '../../storage';
import type { DisplayMessage } from '../displayMessage';
import { deleteMessages } from './deletion';
import { ServerHistory } from './serverHistory';
import { PAGE, readFirstRows, readPeople, readRows, storeChange } from './stored';
import {
  messagesOf,
  type People,
  type Timeline,
  withChanged,
  without,
  withPeople,
  withRows,
} from './timeline';

/** So many of the newest messages are read again after a change. */
const REREAD = 200;

export interface MessagesState {
  /**
   * Oldest first, without a gap up to the newest. A message that has not changed is the same
   * object as before.
   */
  messages: readonly DisplayMessage[];
  /** How often the list has begun anew, without what was being read. */
  beginnings: number;
  /** Nothing has been read yet: an empty list says nothing. */
  isLoading: boolean;
  isLoadingMore: boolean;
  /** There may be older messages. */
  hasMore: boolean;
  isRefreshing: boolean;
}

/** Stay the same functions for as long as the conversation is open. */
export interface MessageOperations {
  /** Reads older messages; does nothing while it runs or when there are none. Never rejects. */
  loadMore(): Promise<void>;
  /** Asks the server for the newest messages once more. Never rejects. */
  refresh(): Promise<void>;

  /**
   * Shows the message at once; it goes out by itself, also after a restart. Resolves when the
   * server has it. Rejects when it was refused or got no answer: then it shows as failed, and who
   * does not care may ignore the promise.
   */
  send(message: OutgoingMessage): Promise<void>;
  /** Sends a failed message again, as the newest. Rejects as `send` does, except for a file. */
  retry(messageId: string): Promise<void>;

  /** For everybody. Rejects with the server's words when it refuses. */
  recall(messageId: string): Promise<void>;
  /** For this user. One that has not gone out yet never will. Rejects when they are still there. */
  remove(messageIds: readonly string[]): Promise<void>;

  /** Changes a message on this device; the extra is laid over the one it has. Never rejects. */
  update(messageId: string, change: { content?: string; extra?: MessageExtra }): Promise<void>;
}

/** All screens that show a conversation share its messages. */
export function conversationWith(peer: Peer): OpenConversation {
  const pure = withoutDevice(peer);
  return open.get(keyOf(pure)) ?? new OpenConversation(pure);
}

const open = new Map<string, OpenConversation>();
const keyOf = ({ id, isGroup }: Peer) => `${isGroup ? 'group' : 'person'} ${id}`;

const NOTHING_READ: MessagesState = {
  messages: [],
  beginnings: 0,
  isLoading: true,
  isLoadingMore: false,
  hasMore: false,
  isRefreshing: false,
};

export class OpenConversation implements MessageOperations {
  private state = NOTHING_READ;
  private timeline: Timeline = [];
  private people: People = { ownId: ownUserId(), own: {} };
  /** A read that was under way still finds them. */
  private readonly removed = new Set<string>();
  /** How often messages were sent, changed or withdrawn: a read under way may hold an earlier state of them. */
  private changeCount = 0;
  private readonly history: ServerHistory;
  /** Neither the database nor the server had anything older. */
  private isExhausted = false;
  private readonly listeners = new Set<() => void>();
  private stop = () => {};

  constructor(private readonly peer: Peer) {
    this.history = new ServerHistory(peer, () => {
      this.isExhausted = false;
      void this.reload();
      void this.fillIn();
    });
  }

  getState = (): MessagesState => this.state;

  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    if (this.listeners.size === 1) this.start();
    return () => {
      this.listeners.delete(listener);
      if (this.listeners.size === 0) this.stop();
    };
  };

  private start(): void {
    const key = keyOf(this.peer);
    open.set(key, this);
    const stopHistory = this.history.start();
    const stopListening = syncEmitter.on('messagesChanged', () => void this.reload());
    const stopWithdrawing = syncEmitter.on('messageWithdrawn', id => {
      this.changeCount += 1;
      this.show(without(this.timeline, [id]));
    });
    void this.reload();
    this.stop = () => {
      open.delete(key);
      stopHistory();
      stopListening();
      stopWithdrawing();
    };
  }

  /** Reads the newest messages, or as many more as it takes to reach beyond the one to open at. */
  load = async (openAt?: string): Promise<void> => {
    if (openAt ? this.find(openAt) : !this.state.isLoading) return;
    try {
      const [people, rows] = await this.readCurrent(() =>
        Promise.all([readPeople(this.peer), readFirstRows(this.peer, openAt)]),
      );
      this.take(rows, people);
    } catch (error) {
      logError('Load messages error:', error);
    }
    this.set({ isLoading: false });
    // Until now changes were left aside: a list that opens in the middle must not begin at its end.
    void this.reload();
    void this.fillIn();
  };

  private reload = coalesced(async () => {
    if (this.state.isLoading || this.listeners.size === 0) return;
    try {
      const [people, { rows, limit }] = await this.readCurrent(() =>
        Promise.all([readPeople(this.peer), this.readNewest()]),
      );
      const hasGap = rows.length === limit ? !this.reaches(rows) : this.isOutOfDate(rows);
      if (hasGap) {
        // Otherwise a snapshot has brought back what is being read.
        if (!this.reaches(rows)) this.set({ beginnings: this.state.beginnings + 1 });
        this.timeline = [];
        this.isExhausted = false;
      }
      this.take(rows, people);
    } catch (error) {
      logError('Load messages error:', error);
    }
    // Nobody scrolls in an empty list.
    if (this.timeline.length === 0) void this.loadMore();
  });

  /** Back to the list's oldest message, and at least a page: a short list may have lost some. */
  private async readNewest(): Promise<{ rows: MessageRow[]; limit: number }> {
    const oldest = this.timeline[0]?.row;
    if (this.timeline.length < PAGE) {
      const rows = await readRows(this.peer, PAGE);
      const isEnough = !oldest || rows.some(row => row.finger_print === oldest.finger_print);
      if (isEnough) return { rows, limit: PAGE };
    }
    const rows = await readRows(this.peer, REREAD, { since: oldest?.send_time });
    return { rows, limit: REREAD };
  }

  loadMore = async (): Promise<void> => {
    const { isLoadingMore, hasMore } = this.state;
    if (isLoadingMore || !hasMore) return;
    this.set({ isLoadingMore: true });
    await this.fillIn();
    try {
      const oldest = this.timeline[0]?.row;
      const readOlder = () => readRows(this.peer, PAGE, { before: oldest });
      const hasPage = async () => {
        const last = (await readOlder()).at(-1);
        return last !== undefined && !(await this.history.mayLackNewerThan(last));
      };
      const isAnswered = (await hasPage()) || (await this.history.storeOlder(hasPage));
      const rows = await readOlder();
      // The list may have begun anew meanwhile: then they would stand behind a gap.
      if (!oldest || this.find(oldest.finger_print)) {
        this.isExhausted = isAnswered && rows.length === 0;
        this.take(rows);
      }
    } catch (error) {
      logError('Load more messages error:', error);
    }
    this.set({ isLoadingMore: false });
  };

  refresh = async (): Promise<void> => {
    this.set({ isRefreshing: true });
    await this.history.storeNewest();
    await this.reload();
    this.set({ isRefreshing: false });
  };

  /** A list that was opened at an old message, or read offline, may span what the database lacks. */
  private fillIn = coalesced(async () => {
    if (this.listeners.size === 0) return;
    const oldest = this.timeline.find(({ row }) => !row.seq_local)?.row;
    try {
      if (!oldest || !(await this.history.storeNewerThan(oldest))) return;
      const rows = await readRows(this.peer, Number.MAX_SAFE_INTEGER, { since: oldest.send_time });
      // Not what is older within the same second, nor what is being sent and may have changed since.
      const isBetween = ({ seq_local, msg_seq }: MessageRow) =>
        !seq_local && compareDecimal(msg_seq ?? '', oldest.msg_seq ?? '') > 0;
      this.take(rows.filter(isBetween));
    } catch (error) {
      logError('[OpenConversation] Failed to read missing messages:', error);
    }
  });

  send = (message: OutgoingMessage): Promise<void> => {
    const { row, accepted } = sendMessage(this.peer, message);
    this.changeCount += 1;
    this.take([row]);
    const settled = accepted.then(
      () => this.change(row.finger_print, () => ({ status: 'sent' })),
      error => {
        this.change(row.finger_print, () => ({ status: 'failed' }));
        throw error;
      },
    );
    settled.catch(() => {});
    return settled;
  };

  /**
   * Under its old fingerprint: should the first attempt have arrived after all, the server knows
   * the message again and nobody gets it twice.
   */
  retry = async (messageId: string): Promise<void> => {
    const message = this.find(messageId);
    if (message?.status !== 'failed') return;
    const { type, content, extra } = message;
    this.change(messageId, () => ({ status: 'sending' }));
    const media = uploadOf({ type, content, extra, fingerprint: messageId });
    try {
      if (media) await sendMediaMessage(this.peer, media);
      else await getGlobalTCPManager().discardOutgoing(messageId);
    } catch (error) {
      this.change(messageId, () => ({ status: 'failed' }));
      // Of a file's failure the person has been told.
      if (!media) throw error;
    }
    if (!media) await this.send({ type, content, extra, fingerprint: messageId });
  };

  recall = async (messageId: string): Promise<void> => {
    const manager = getGlobalTCPManager();
    // While it is being uploaded, or waits for a network, not even the server knows of it.
    const { [messageId]: uploaded = 1 } = useMessageStore.getState().uploadProgress;
    if (uploaded < 1 || manager.isUnwritten(messageId)) return this.remove([messageId]);
    await manager.recallMessage(messageId);
    await applyRecall(messageId);
  };

  remove = async (messageIds: readonly string[]): Promise<void> => {
    const { messages } = this.state;
    for (const id of messageIds) this.removed.add(id);
    this.show(without(this.timeline, messageIds));
    try {
      await deleteMessages(this.peer, messageIds, messages);
    } catch (error) {
      for (const id of messageIds) this.removed.delete(id);
      throw error;
    } finally {
      // What is left may be too little to scroll to older ones.
      void this.reload();
    }
  };

  update = async (
    messageId: string,
    change: { content?: string; extra?: MessageExtra },
  ): Promise<void> => {
    this.changeCount += 1;
    this.change(messageId, message => ({
      content: change.content ?? message.content,
      extra: change.extra ? { ...message.extra, ...change.extra } : message.extra,
    }));
    try {
      await storeChange(messageId, change);
      // The answer to a tap may find the chat closed, and open again.
      syncEmitter.emit('messagesChanged');
    } catch (error) {
      const changed = change.content === undefined ? 'Extra' : 'Content';
      logWarn(`[useMessages] updateMessage${changed} DB error:`, error);
    }
  };

  /** Reads again when something was sent or withdrawn meanwhile. */
  private async readCurrent<Stored>(read: () => Promise<Stored>): Promise<Stored> {
    const { changeCount } = this;
    const stored = await read();
    return changeCount === this.changeCount ? stored : this.readCurrent(read);
  }

  private find = (messageId: string): DisplayMessage | undefined =>
    this.timeline.find(({ message }) => message.id === messageId)?.message;

  /** Whether nothing can be missing between the list and these newest rows. */
  private reaches(rows: readonly MessageRow[]): boolean {
    return this.find(rows.at(-1)?.finger_print ?? '') !== undefined;
  }

  /**
   * These are all rows since the list's oldest, but a snapshot has taken the others away. It comes
   * in pieces, and later ones would seem to reach the list by what the first has brought.
   */
  private isOutOfDate(rows: readonly MessageRow[]): boolean {
    const newest = this.timeline.findLast(({ row }) => !row.seq_local)?.message.id;
    return rows.length > 0 && !!newest && rows.every(row => row.finger_print !== newest);
  }

  private change(
    messageId: string,
    change: (message: DisplayMessage) => Partial<DisplayMessage>,
  ): void {
    this.show(withChanged(this.timeline, messageId, change));
  }

  private take(rows: readonly MessageRow[], people = this.people): void {
    const isSame = JSON.stringify(people) === JSON.stringify(this.people);
    const timeline = isSame ? this.timeline : withPeople(this.timeline, people);
    this.people = people;
    const present = rows.filter(row => !this.removed.has(row.finger_print));
    this.show(withRows(timeline, present, people));
  }

  private show(timeline: Timeline): void {
    this.timeline = timeline;
    this.set({ messages: messagesOf(timeline, this.state.messages) });
  }

  private set(change: Partial<MessagesState>): void {
    const state = { ...this.state, ...change };
    state.hasMore = !state.isLoading && !this.isExhausted;
    const isSame = Object.entries(state).every(
      ([name, value]) => Reflect.get(this.state, name) === value,
    );
    if (isSame) return;
    this.state = state;
    for (const listener of this.listeners) listener();
  }
}
