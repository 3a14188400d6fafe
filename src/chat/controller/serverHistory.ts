/** The part of a conversation that only the server has: asked for in pages, which the database takes. */

import { ownUserId } from '../../auth/ownUser';
import { type MessageSyncMeta, syncEmitter } from '../../core/events';
import { generateCombineId } from '../../core/ids';
import { getGlobalTCPManager } from '../../im/connection/coordinator';
import type { PageDirection } from '../../im/connection/types';
import { messagesWith, type Peer } from '../../im/messages/peer';
import { messageDAO } from '../../storage';

const PAGE = 30;
/** Milliseconds. */
const ANSWER_TIMEOUT = 15_000;

export class ServerHistory {
  /** The server has nothing that is older than what the database holds. */
  private isComplete = false;
  private endWait?: () => void;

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
    this.ask('LATEST', null);
    return stop;
  }

  /** Resolves when older messages are stored, there are none, or no answer came. */
  async storeOlder(): Promise<void> {
    if (this.isComplete) return;
    const conversation = messagesWith(this.peer, ownUserId());
    const oldest = await ('groupId' in conversation
      ? messageDAO.getMinSeqByGroupId(conversation.groupId)
      : messageDAO.getMinSeqByCombineId(conversation.combineId));
    if (oldest === '0') return;
    await new Promise<void>(resolve => {
      const timer = setTimeout(() => this.endWait?.(), ANSWER_TIMEOUT);
      this.endWait = () => {
        clearTimeout(timer);
        this.endWait = undefined;
        resolve();
      };
      this.ask('BEFORE', oldest);
    });
  }

  private receive({ direction, hasMoreBefore }: MessageSyncMeta): void {
    if (!hasMoreBefore) this.isComplete = true;
    if (direction === 'BEFORE' && this.endWait) this.endWait();
    else this.onPage();
  }

  private ask(direction: PageDirection, cursor: string | null): void {
    const { id, isGroup } = this.peer;
    getGlobalTCPManager().syncMessages(direction, cursor, PAGE, id, isGroup ? 1 : 0);
  }
}
