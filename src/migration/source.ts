import { logWarn } from '../core/log';
import type { Identify } from '../platform/network/tcpServer.types';
import { Answers } from './answers';
import {
  type CachedFile,
  type Conversation,
  collectConversations,
  forEachBatch,
} from './history/collector';
import { type MigrationCallbacks, type MigrationProgress, textOf } from './reports';
import { computeFileHash, EMPTY_HASH } from './wire/checksum';
import { CHUNK_BYTES, forEachChunk, isTooLarge } from './wire/fileText';
import {
  ErrorCodes,
  MIGRATION_PROTOCOL_VERSION,
  PacketType,
  readCounts,
  readError,
  readStats,
} from './wire/packets';
import { buildQRPayload, encodeQRPayload, generateToken, randomPort } from './wire/pairing';
import { MigrationServer, TOKEN_LIFETIME } from './wire/server';

/** The phone that gives its history: it sends a packet, waits for the answer, sends the next. */
export class MigrationSource {
  private readonly server: MigrationServer;
  private readonly answers = new Answers();
  private readonly stats = readStats({});
  private discardedFiles = 0;
  private completedSessions = 0;
  private seq = 0;
  private isOver = false;
  private expiry?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly accountId: string,
    private readonly callbacks: MigrationCallbacks,
  ) {
    this.server = new MigrationServer(accountId);
    this.server.on('connected', () => {
      clearTimeout(this.expiry);
      this.transfer().catch(error => this.fail('TRANSFER_ERROR', textOf(error)));
    });
    this.server.on('packet', packet => {
      if (packet.type !== PacketType.ERROR) return this.answers.hear(packet);
      const { code, message } = readError(packet.payload);
      this.fail(code, message);
    });
    this.server.on('error', error => this.fail('SERVER_ERROR', textOf(error)));
    this.server.on('disconnected', () => this.fail('TRANSFER_ERROR', 'Connection lost'));
  }

  async start(identify: Identify): Promise<{ qrContent: string; token: string }> {
    const listen = () => this.server.start(randomPort(), identify);
    // The system takes the ports of outgoing connections from the same range.
    const { host, port } = await listen().catch(listen).catch(listen);
    const token = generateToken();
    this.server.setToken(token);
    this.expiry = setTimeout(
      () => this.fail(ErrorCodes.TOKEN_EXPIRED, 'Token expired'),
      TOKEN_LIFETIME,
    );
    // Cancelled before there was anything to stop.
    if (this.isOver) this.stop();
    const payload = buildQRPayload(host, port, token, 'Mobile Device', this.accountId);
    return { qrContent: encodeQRPayload(payload), token };
  }

  cancel(): void {
    if (!this.isOver) {
      this.send(PacketType.ERROR, { code: ErrorCodes.USER_CANCELLED, message: 'User cancelled' });
    }
    this.stop();
  }

  private async transfer(): Promise<void> {
    this.report({});
    const conversations = await collectConversations(this.accountId);
    this.stats.totalSessions = conversations.length;
    this.report({});
    const { fields } = await this.ask(PacketType.HANDSHAKE_ACK, {
      protocolVersion: MIGRATION_PROTOCOL_VERSION,
      sourceAccountId: this.accountId,
      sessionCount: conversations.length,
      messageCount: sum(conversations.map(({ messageCount }) => messageCount)),
      fileTotalSize: sum(conversations.flatMap(({ files }) => files.map(({ size }) => size))),
    });
    for (const conversation of conversations) {
      await this.sendConversation(conversation, fields.includeFiles === true);
    }
    this.send(PacketType.COMPLETE, this.stats);
    this.report({ phase: 'complete' });
    this.isOver = true;
    this.callbacks.onComplete({ ...this.stats, discardedFiles: this.discardedFiles });
  }

  private async sendConversation({ meta, files }: Conversation, withFiles: boolean): Promise<void> {
    const { stats } = this;
    this.report({ currentSession: meta.name });
    await this.ask(PacketType.SESSION_START, meta);
    await forEachBatch(meta, this.accountId, async batch => {
      const { fields } = await this.ask(PacketType.MESSAGE_BATCH, batch);
      const counts = readCounts(fields, 'newCount', 'skipCount', 'failedCount');
      stats.newMessages += counts.newCount;
      stats.skippedMessages += counts.skipCount;
      stats.failedMessages += counts.failedCount;
    });
    for (const file of withFiles ? files : []) {
      const outcome = await this.sendFile(file, meta.name).catch(error => {
        if (this.isOver) throw error;
        logWarn('[Migration] A file was not sent:', error);
        return 'failedFiles' as const;
      });
      stats.totalFiles += 1;
      stats[outcome] += 1;
    }
    await this.ask(PacketType.SESSION_END, {});
    this.completedSessions += 1;
    this.report({ currentSession: meta.name });
  }

  /** Reads the file twice: its checksum goes ahead of it. */
  private async sendFile(
    { path, url, fileType, size }: CachedFile,
    currentSession: string,
  ): Promise<'successFiles' | 'skippedFiles'> {
    let md5 = EMPTY_HASH;
    await forEachChunk(path, size, text => {
      this.requireRunning();
      md5 = computeFileHash(text, md5);
    });
    const start = await this.ask(PacketType.FILE_START, { url, fileType, size, md5 }, url);
    if (start.isRefusal) {
      if (isTooLarge(size)) this.discardedFiles += 1;
      return 'skippedFiles';
    }

    let [sent, finalSize, percent] = [0, 0, -1];
    await forEachChunk(path, size, async data => {
      this.send(PacketType.FILE_CHUNK, { seq: sent++, data });
      finalSize += data.length;
      const currentFileProgress = Math.round((100 * sent) / Math.ceil(size / CHUNK_BYTES));
      if (currentFileProgress !== percent) {
        this.report({ currentSession, currentFile: url, currentFileProgress });
      }
      percent = currentFileProgress;
      await this.server.drained();
    });
    const { fields } = await this.ask(PacketType.FILE_END, { finalSize }, url);
    if (fields.status === 'ok') return 'successFiles';
    this.discardedFiles += 1;
    return 'skippedFiles';
  }

  private ask(type: PacketType, payload: object, aboutFile?: string) {
    this.send(type, payload);
    return this.answers.next(aboutFile);
  }

  private send(type: PacketType, payload: object): void {
    this.requireRunning();
    this.server.send(type, this.seq++, payload);
  }

  private report(progress: Partial<MigrationProgress>): void {
    this.requireRunning();
    this.callbacks.onProgress({
      phase: 'transferring',
      completedSessions: this.completedSessions,
      totalSessions: this.stats.totalSessions,
      ...progress,
    });
  }

  /** Unwinds the transfer, wherever it is, once the attempt is over. */
  private requireRunning(): void {
    if (this.isOver) throw new Error('CANCELLED');
  }

  /** The connection's end is all that the target learns of it. */
  private fail(code: string, message: string): void {
    if (this.isOver) return;
    this.stop();
    this.callbacks.onError(code, message);
  }

  private stop(): void {
    this.isOver = true;
    clearTimeout(this.expiry);
    this.answers.giveUp();
    this.server.stop();
  }
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
