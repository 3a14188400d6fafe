import { syncEmitter } from '../core/events';
import { logError } from '../core/log';
import { asFields, asText } from '../core/read';
import { files } from '../platform/storage/files';
import { ANSWER_WITHIN } from './answers';
import { IncomingFile } from './history/incomingFile';
import { IncomingMessages } from './history/incomingMessages';
import { importSession, updateSessionLastMessage } from './history/sessions';
import { type MigrationCallbacks, type MigrationProgress, textOf } from './reports';
import { MigrationClient } from './wire/client';
import type { MigrationPacket } from './wire/frames';
import {
  ErrorCodes,
  MIGRATION_PROTOCOL_VERSION,
  type MigrationSessionMeta,
  PacketType,
  readError,
  readFileMeta,
  readOffer,
  readSessionMeta,
  readStats,
} from './wire/packets';
import { readQRPayload } from './wire/pairing';

const LOST = [ErrorCodes.CONNECTION_LOST, 'Connection lost'] as const;

/** The phone that takes a history: it stores what comes, in the order of coming, and answers. */
export class MigrationTarget {
  private readonly client = new MigrationClient();
  private stage: 'connecting' | 'overview' | 'receiving' | 'over' = 'connecting';
  private lastStep = Promise.resolve();
  private session?: { id: string; meta: MigrationSessionMeta; messages: IncomingMessages };
  private file?: IncomingFile;
  private totalSessions = 0;
  private completedSessions = 0;
  private discardedFiles = 0;
  private hasStored = false;
  private wantsFiles = false;
  private answerUntil = 0;

  constructor(
    private readonly accountId: string,
    private readonly callbacks: MigrationCallbacks,
  ) {}

  start(qrText: string): void {
    const source = readQRPayload(qrText, this.accountId);
    if ('code' in source) {
      this.fail(source.code, source.message);
      return;
    }
    const { client } = this;
    client.on('connected', () => client.sendHandshake(source.token, this.accountId));
    client.on('packet', packet => this.inTurn(() => this.handle(packet)));
    // In their turn as well: the source may leave right after its last packet.
    client.on('error', error => this.inTurn(() => this.fail('CONNECTION_ERROR', textOf(error))));
    client.on('disconnected', () => this.inTurn(() => this.fail(...LOST)));
    this.report({ phase: 'connecting' });
    client.connect(source.ip, source.port);
  }

  confirmImport(includeFiles: boolean): void {
    if (this.stage !== 'overview') return;
    // An older source has given up by then, but says nothing and stays connected.
    if (Date.now() > this.answerUntil) {
      this.fail(...LOST);
      return;
    }
    this.stage = 'receiving';
    this.wantsFiles = includeFiles;
    this.client.sendAck({ includeFiles });
    this.report({});
  }

  /** Resolves when nothing is being written any more. */
  cancel(): Promise<void> {
    if (this.stage !== 'over') this.end();
    return this.lastStep;
  }

  private inTurn(step: () => void | Promise<void>): void {
    this.lastStep = this.lastStep
      .then(() => (this.stage === 'over' ? undefined : step()))
      .catch(error => this.fail('HANDLE_ERROR', textOf(error)));
  }

  private async handle({ type, payload }: MigrationPacket): Promise<void> {
    if (type === PacketType.ERROR) {
      const { code, message } = readError(payload);
      this.fail(code, message);
    } else if (type === PacketType.HANDSHAKE_NAK) {
      this.fail('HANDSHAKE_NAK', asText(asFields(payload).reason) ?? 'Handshake rejected');
    } else if (this.stage === 'receiving') await this.receive(type, payload);
    else if (this.stage === 'connecting' && type === PacketType.HANDSHAKE_ACK) {
      await this.showOverview(payload);
    }
  }

  private async showOverview(payload: unknown): Promise<void> {
    const { protocolVersion, sourceAccountId } = asFields(payload);
    if (protocolVersion !== MIGRATION_PROTOCOL_VERSION) {
      throw new Error(ErrorCodes.PROTOCOL_UNSUPPORTED);
    }
    if (sourceAccountId !== this.accountId) throw new Error(ErrorCodes.ACCOUNT_MISMATCH);
    const overview = { ...readOffer(payload), freeSpace: await files.freeSpace() };
    if (this.stage === 'over') return;
    this.stage = 'overview';
    this.answerUntil = Date.now() + ANSWER_WITHIN;
    this.totalSessions = overview.sessionCount;
    this.report({ phase: 'overview' });
    this.callbacks.onHandshakeReceived(overview);
  }

  private async receive(type: PacketType, payload: unknown): Promise<void> {
    switch (type) {
      case PacketType.SESSION_START:
        return this.startSession(readSessionMeta(payload));
      case PacketType.MESSAGE_BATCH:
        return this.storeBatch(payload);
      case PacketType.FILE_START:
        return this.startFile(payload);
      case PacketType.FILE_CHUNK:
        return this.file?.append(asText(asFields(payload).data) ?? '');
      case PacketType.FILE_END:
        return this.endFile();
      case PacketType.SESSION_END:
        return this.endSession();
      case PacketType.COMPLETE:
        return this.complete(payload);
    }
  }

  private async complete(stats: unknown): Promise<void> {
    // A source may say so without having ended its last conversation.
    await this.session?.messages.flush();
    if (this.stage === 'over') return;
    this.report({ phase: 'complete' });
    this.end();
    this.callbacks.onComplete({ ...readStats(stats), discardedFiles: this.discardedFiles });
  }

  private async startSession(meta: MigrationSessionMeta): Promise<void> {
    await this.session?.messages.flush();
    const id = await importSession(meta, this.accountId);
    this.hasStored = true;
    this.session = { id, meta, messages: await IncomingMessages.prepare(meta, this.accountId) };
    this.report({});
    this.answerOfSession();
  }

  private async storeBatch(rows: unknown): Promise<void> {
    if (!this.session) throw new Error('MIGRATION_SESSION_MISSING');
    this.answerOfSession(await this.session.messages.add(rows));
  }

  private async endSession(): Promise<void> {
    await this.session?.messages.flush();
    if (this.session) await updateSessionLastMessage(this.session.id, this.session.meta);
    this.completedSessions += 1;
    this.report({});
    this.answerOfSession();
    this.session = undefined;
  }

  private answerOfSession(fields?: object): void {
    this.client.sendAck({ sessionId: Number(this.session?.id ?? 0), ...fields });
  }

  private async startFile(payload: unknown): Promise<void> {
    if (!this.wantsFiles) throw new Error('MIGRATION_FILE_UNWANTED');
    await this.abandonFile();
    const meta = readFileMeta(payload);
    const file = await IncomingFile.prepare(meta);
    if (file instanceof IncomingFile) {
      this.file = file;
      this.client.sendAck({ url: meta.url, status: 'ok' });
      return;
    }
    if (file === 'refused') this.discardedFiles += 1;
    this.client.sendFileSkip(meta.url);
  }

  private async endFile(): Promise<void> {
    const { file } = this;
    if (!file) return;
    this.file = undefined;
    const isStored = await file.commit();
    if (!isStored) this.discardedFiles += 1;
    this.client.sendAck({ url: file.meta.url, status: isStored ? 'ok' : 'skip' });
  }

  private async abandonFile(): Promise<void> {
    await this.file?.abandon();
    this.file = undefined;
  }

  private report(progress: Partial<MigrationProgress>): void {
    if (this.stage === 'over') return;
    this.callbacks.onProgress({
      phase: 'transferring',
      currentSession: this.session?.meta.name,
      completedSessions: this.completedSessions,
      totalSessions: this.totalSessions,
      ...progress,
    });
  }

  private fail(code: string, message: string): void {
    if (this.stage === 'over') return;
    this.end();
    this.callbacks.onError(code, message);
  }

  /** However it ends, what has been stored stays, and the screens learn of it. */
  private end(): void {
    this.stage = 'over';
    this.client.disconnect();
    this.lastStep = this.lastStep.then(async () => {
      await this.abandonFile();
      await this.session?.messages
        .flush()
        .catch(error => logError('[Migration] Messages were not stored:', error));
      if (!this.hasStored) return;
      syncEmitter.emit('sessionsChanged');
      syncEmitter.emit('messagesChanged');
    });
  }
}
