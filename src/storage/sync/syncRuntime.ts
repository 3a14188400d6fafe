/** Delta sync over the connection: its pages, and the user's commands until the server confirms them. */
import { syncEmitter } from '../../core/events';
import { logWarn } from '../../core/log';
import { uuid } from '../../platform/system/crypto';
import { DELETION, type SessionCommandType, syncDAO } from './syncDAO';
import { SyncEngine } from './syncEngine';
import type { SnapshotContinuation, SyncPage } from './syncEnvelope';

interface SyncSignals {
  syncDelta: [page: SyncPage, fp: string | undefined];
  syncDeltaError: [error: Error, fp: string | undefined];
  syncCommandAck: [operationId: string];
  stateChange: [state: string];
}

/** What sync needs of the connection to the server. */
export interface SyncConnection {
  /** Returns the function that ends the subscription. */
  on<Name extends keyof SyncSignals>(
    name: Name,
    listener: (...args: SyncSignals[Name]) => void,
  ): () => void;
  /** The answer comes as "syncDelta" or "syncDeltaError" with the same fingerprint. */
  requestSyncDelta(
    afterSyncSeq: string,
    limit: number,
    continuation: SnapshotContinuation | undefined,
    fp: string,
  ): void;
  /** Part of a packet is here, and the rest on its way. */
  readonly isReceiving: boolean;
  /** Sends nothing while offline. */
  sendSyncOutbox(typeu: SessionCommandType, payload: object, operationId: string): void;
}

interface PageRequest {
  fp: string;
  resolve(page: SyncPage): void;
  reject(error: Error): void;
  timer: ReturnType<typeof setTimeout>;
}

const PAGE_TIMEOUT = 15_000;
const CONNECTION_LOST = 'sync aborted: connection lost';

export class SyncRuntime {
  private connection: SyncConnection | undefined;
  private subscriptions: (() => void)[] = [];
  /** A run that is storing a page then must not go on in the name of whoever signs in next. */
  private isLost = false;
  private pending: PageRequest | undefined;

  private readonly engine = new SyncEngine({
    getCursor: syncDAO.getCursor,
    requestPage: (...question) => this.requestPage(...question),
    async applyPage(events, nextSyncSeq) {
      await syncDAO.applyPage(events, nextSyncSeq);
      syncEmitter.emit('sessionsChanged');
      syncEmitter.emit('messagesChanged');
    },
  });

  start(connection: SyncConnection): void {
    if (this.connection === connection) return;
    this.stop();
    this.connection = connection;
    this.isLost = false;
    this.subscriptions = [
      connection.on('syncDelta', (page, fp = '') => this.settle(fp)?.resolve(page)),
      connection.on('syncDeltaError', (error, fp) => this.settle(fp)?.reject(error)),
      connection.on('stateChange', state => {
        this.isLost = state !== 'connected';
        if (this.isLost) this.abort(CONNECTION_LOST);
      }),
      connection.on('syncCommandAck', id => {
        syncDAO
          .deleteOutbox(id)
          .catch(error => logWarn('[sync] failed to delete applied outbox item', error));
        // A page that was on its way when the user decided may have undone it here.
        this.engine.run().catch(error => logWarn('[sync] failed after a command', error));
      }),
    ];
  }

  stop(): void {
    for (const unsubscribe of this.subscriptions.splice(0)) unsubscribe();
    this.abort('sync runtime stopped');
    this.connection = undefined;
  }

  /** Brings the account up to date. */
  async run(): Promise<void> {
    if (!this.connection) throw new Error('sync runtime not started');
    await this.flushOutbox(typeu => typeu !== DELETION);
    await this.engine.run();
    await syncDAO.withdrawDeletions();
    await this.flushOutbox(typeu => typeu === DELETION);
  }

  /** Resolves once the command is stored: from then on it can't get lost. */
  async enqueueSessionCommand(typeu: SessionCommandType, payload: object): Promise<void> {
    const id = uuid();
    await syncDAO.enqueueOutbox(id, typeu, payload);
    this.connection?.sendSyncOutbox(typeu, payload, id);
  }

  /** The server knows repeated commands by their id. */
  private async flushOutbox(isDue: (typeu: SessionCommandType) => boolean): Promise<void> {
    for (const { id, typeu, payload } of await syncDAO.listOutbox()) {
      if (isDue(typeu)) this.connection?.sendSyncOutbox(typeu, payload, id);
    }
  }

  private requestPage(
    afterSyncSeq: string,
    limit: number,
    continuation?: SnapshotContinuation,
  ): Promise<SyncPage> {
    const { connection } = this;
    return new Promise((resolve, reject) => {
      if (!connection) throw new Error('sync runtime not started');
      if (this.isLost) throw new Error(CONNECTION_LOST);
      if (this.pending) throw new Error('sync page request already pending');
      const fp = uuid();
      this.pending = { fp, resolve, reject, timer: this.startTimer(connection) };
      connection.requestSyncDelta(afterSyncSeq, limit, continuation, fp);
    });
  }

  /** On a slow line a full page takes longer, and asked for anew it would never come. */
  private startTimer(connection: SyncConnection): PageRequest['timer'] {
    return setTimeout(() => {
      if (this.pending && connection.isReceiving) this.pending.timer = this.startTimer(connection);
      else this.abort('sync page request timed out');
    }, PAGE_TIMEOUT);
  }

  private abort(reason: string): void {
    this.settle()?.reject(new Error(reason));
  }

  /** Takes the pending request away, unless `fp` names another one. */
  private settle(fp = this.pending?.fp): PageRequest | undefined {
    const { pending } = this;
    if (!pending || pending.fp !== fp) return undefined;
    clearTimeout(pending.timer);
    this.pending = undefined;
    return pending;
  }
}

export const syncRuntime = new SyncRuntime();
