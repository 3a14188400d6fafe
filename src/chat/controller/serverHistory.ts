/** The part of a conversation that only the server has: asked for in pages, which the database takes. */

import { ownUserId } from '../../auth/ownUser';
import { singleFlight } from '../../core/async/singleFlight';
import { type MessageSyncMeta, syncEmitter } from '../../core/events';
import { generateCombineId } from '../../core/ids';
import { getGlobalTCPManager } from '../../im/connection/coordinator';
import type { PageDirection } from '../../im/connection/types';
import { messagesWith, type Peer } from '../../im/messages/peer';
import { type MessageRow, messageDAO } from '../../storage';
import { type HistoryGap, historyGapDAO, reachesAbove } from '../../storage/messages/historyGapDAO';

const PAGE = 30;
/** Milliseconds. */
const ANSWER_TIMEOUT = 15_000;

export class ServerHistory {
  /** The server has nothing that is older than what the database holds. */
  private isComplete = false;
  private isListening = false;
  private readonly waiting = new Set<{ direction: PageDirection; end(): void }>();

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
   * Goes on where the stretch of the newest messages ends. Resolves when more of them are stored,
   * there are none, or no answer came.
   */
  storeOlder = singleFlight(async () => {
    if (this.isComplete) return;
    const conversation = messagesWith(this.peer, ownUserId());
    const oldest = await ('groupId' in conversation
      ? messageDAO.getMinSeqByGroupId(conversation.groupId)
      : messageDAO.getMinSeqByCombineId(conversation.combineId));
    if (oldest === '0') return;
    const gap = await this.gapAbove(oldest);
    const cursor = gap ? gap.below : oldest;
    const direction = cursor === null ? 'LATEST' : 'BEFORE';
    await this.storePage(direction, cursor);
  });

  /** Resolves as `storeOlder` does; at once when nobody can be asked. */
  storeNewest = singleFlight(async () => {
    if (getGlobalTCPManager().isLoggedIn) await this.storePage('LATEST', null);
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
      await this.storeOlder();
      const rest = await this.gapAbove(sequenceOf(row));
      if (rest?.below === gap.below) break;
      hasStored = true;
      gap = rest;
    }
    return hasStored;
  }

  private storePage(direction: PageDirection, cursor: string | null): Promise<void> {
    return new Promise(resolve => {
      const end = () => {
        clearTimeout(timer);
        this.waiting.delete(wait);
        resolve();
      };
      const timer = setTimeout(end, ANSWER_TIMEOUT);
      const wait = { direction, end };
      this.waiting.add(wait);
      this.ask(direction, cursor);
    });
  }

  private async gapAbove(sequence: string | null): Promise<HistoryGap | null> {
    const gap = await historyGapDAO.get(messagesWith(this.peer, ownUserId()));
    return gap && sequence && reachesAbove(gap, sequence) ? gap : null;
  }

  private receive({ direction, hasMoreBefore }: MessageSyncMeta): void {
    if (!hasMoreBefore) this.isComplete = true;
    const awaited = [...this.waiting].filter(wait => wait.direction === direction);
    for (const wait of awaited) wait.end();
    if (awaited.length === 0 || direction === 'LATEST') this.onPage();
  }

  private ask(direction: PageDirection, cursor: string | null): void {
    const { id, isGroup } = this.peer;
    getGlobalTCPManager().syncMessages(direction, cursor, PAGE, id, isGroup ? 1 : 0);
  }
}

const sequenceOf = ({ seq_local, msg_seq }: MessageRow) => (seq_local ? null : msg_seq);
