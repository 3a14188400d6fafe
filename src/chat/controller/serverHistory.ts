/** The part of a conversation that only the server has: asked for in pages, which the database takes. */

import { ownUserId } from '../../auth/ownUser';
import { singleFlight } from '../../core/async/singleFlight';
import { type MessageSyncMeta, syncEmitter } from '../../core/events';
import { compareDecimal, generateCombineId } from '../../core/ids';
import { getGlobalTCPManager } from '../../im/connection/coordinator';
import type { PageDirection } from '../../im/connection/types';
import { messagesWith, type Peer } from '../../im/messages/peer';
import { type MessageRow, messageDAO } from '../../storage';
import { type HistoryGap, historyGapDAO, reachesAbove } from '../../storage/messages/historyGapDAO';

const PAGE = 30;
/** Milliseconds. */
const ANSWER_TIMEOUT = 15_000;

interface Wait {
  direction: PageDirection;
  end(page?: MessageSyncMeta): void;
}

export class ServerHistory {
  /** The server's oldest message, once it is known. */
  private first: string | null = null;
  /** Where its newest page ended. */
  private newestPageEnd: string | null = null;
  private isListening = false;
  private readonly waiting = new Set<Wait>();

  constructor(
    private readonly peer: Peer,
    /** Messages were stored that nobody waits for. */
    private readonly onPage: () => void,
  ) {}

  /** Asks for the newest messages. Returns what ends the listening. */
  start(): () => void {
    const { id } = this.peer;
    const names = [id, generateCombineId(ownUserId(), id)];
    const stop = syncEmitter.on('messageSyncComplete', (conversation, meta) => {
      if (names.includes(conversation)) this.receive(meta);
    });
    this.isListening = true;
    this.ask('LATEST', null);
    return () => {
      this.isListening = false;
      for (const wait of this.waiting) wait.end();
      stop();
    };
  }

  /**
   * Goes on where the stretch of the newest messages ends. Resolves when there is enough or there are
   * none; to false when no answer came.
   */
  async storeOlder(isEnough: () => Promise<boolean>): Promise<boolean> {
    let reached: string | null = null;
    do {
      const oldest = await this.oldestStored();
      const gap = await this.gapAbove(oldest ?? '0');
      // All that a page brings, or the phone held, may have been deleted here.
      const cursor = gap ? gap.below : (olderOf(oldest, reached) ?? this.newestPageEnd);
      if (!gap && !this.hasOlderThan(cursor)) return true;
      const page = await this.storePage(cursor);
      if (!page) return false;
      if (!page.hasMoreBefore || page.oldestMsgSeq === reached) return true;
      reached = page.oldestMsgSeq;
    } while (!(await isEnough()));
    return true;
  }

  /** Resolves when they are stored or no answer came; at once when nobody can be asked. */
  storeNewest = singleFlight(async () => {
    if (getGlobalTCPManager().isLoggedIn) await this.storePage(null);
  });

  /** Whether the server should be asked before this message is shown. Offline, what is there shows. */
  async mayLackNewerThan(row: MessageRow): Promise<boolean> {
    return getGlobalTCPManager().isLoggedIn && (await this.gapAbove(sequenceOf(row))) !== null;
  }

  /** Stores what is missing between this message and the newest. False when nothing came. */
  async storeNewerThan(row: MessageRow): Promise<boolean> {
    let hasStored = false;
    let gap = await this.gapAbove(sequenceOf(row));
    while (gap && this.isListening && getGlobalTCPManager().isLoggedIn) {
      await this.storePage(gap.below);
      const rest = await this.gapAbove(sequenceOf(row));
      if (rest?.below === gap.below) break;
      hasStored = true;
      gap = rest;
    }
    return hasStored;
  }

  /** What is older than the sequence, or else the newest. Resolves to nothing without an answer. */
  private storePage(cursor: string | null): Promise<MessageSyncMeta | undefined> {
    const direction = cursor === null ? 'LATEST' : 'BEFORE';
    return new Promise(resolve => {
      const end = (page?: MessageSyncMeta) => {
        clearTimeout(timer);
        this.waiting.delete(wait);
        resolve(page);
      };
      const timer = setTimeout(end, ANSWER_TIMEOUT);
      const wait: Wait = { direction, end };
      this.waiting.add(wait);
      this.ask(direction, cursor);
    });
  }

  private hasOlderThan(sequence: string | null): boolean {
    return sequence !== null && (!this.first || compareDecimal(sequence, this.first) > 0);
  }

  private async oldestStored(): Promise<string | null> {
    const conversation = messagesWith(this.peer, ownUserId());
    const sequence = await ('groupId' in conversation
      ? messageDAO.getMinSeqByGroupId(conversation.groupId)
      : messageDAO.getMinSeqByCombineId(conversation.combineId));
    return sequence === '0' ? null : sequence;
  }

  private async gapAbove(sequence: string | null): Promise<HistoryGap | null> {
    const gap = await historyGapDAO.get(messagesWith(this.peer, ownUserId()));
    return gap && sequence && reachesAbove(gap, sequence) ? gap : null;
  }

  private receive(page: MessageSyncMeta): void {
    const { direction, hasMoreBefore, oldestMsgSeq } = page;
    if (direction === 'LATEST') this.newestPageEnd = oldestMsgSeq;
    if (!hasMoreBefore) this.first = oldestMsgSeq;
    const awaited = [...this.waiting].filter(wait => wait.direction === direction);
    for (const wait of awaited) wait.end(page);
    if (awaited.length === 0 || direction === 'LATEST') this.onPage();
  }

  private ask(direction: PageDirection, cursor: string | null): void {
    const { id, isGroup } = this.peer;
    getGlobalTCPManager().syncMessages(direction, cursor, PAGE, id, isGroup ? 1 : 0);
  }
}

const olderOf = (one: string | null, other: string | null) =>
  one && other && compareDecimal(one, other) <= 0 ? one : (other ?? one);

const sequenceOf = ({ seq_local, msg_seq }: MessageRow) => (seq_local ? null : msg_seq);
