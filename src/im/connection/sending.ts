/**
 * What waits for the server's acknowledgement. Chat messages and the ends of calls are stored first;
 * they are written in the order of storing, again after each login, until the server has them.
 * Commands live in memory: they are written again after a login too, and fail when that takes longer
 * than their time-out.
 * Nothing overtakes: a goodbye reaches a group before the command to leave it, however slow the disk.
 */
import type { Emitter } from '../../core/async/emitter';
import { oneAtATime } from '../../core/async/oneAtATime';
import { extractPureUserId } from '../../core/ids';
import { parseOrNothing } from '../../core/json';
import { logDebug, logWarn } from '../../core/log';
import { asFields, asText, isFields } from '../../core/read';
import type { Dependencies } from './dependencies';
import { connectionLost, MessageRejectedError } from './errors';
import type { Link } from './link';
import { chatPacket, type DataPacket, dataPacket } from './payloads';
import { type ProtocolPacket, SERVER, TypeuEnum } from './protocol';
import type { ChatMessage, ConnectionEvents } from './types';
import { FrameTooLargeError } from './wire';

/** The server's errors with this code are of no interest to anybody. */
const QUIET_ERROR = 301;

export interface SendingOptions {
  /** Milliseconds of the first wait for an acknowledgement. */
  ackTimeout: number;
  maxRetries: number;
}

interface Send {
  packet: DataPacket;
  /** In the outbox: it outlives the connection. */
  isStored: boolean;
  retries: number;
  stopTimer(): void;
  /** Missing when nobody waits: the packet is of an earlier start, or has taken too long. */
  settle?(problem?: Error): void;
}

export class Sending {
  private readonly sends = new Map<string, Send>();
  /** Stored packets that are not to be written (again) on this connection. */
  private readonly done = new Set<string>();
  /** A connection has taken these, this one or an earlier one: others may have them. */
  private readonly written = new Set<string>();
  private readonly inTurn = oneAtATime();
  /** Packets on their way into the outbox, or waiting there for their turn. */
  private readonly queued = new Set<string>();
  /** The login under which the outbox was written: what is stored later needs no reading of it. */
  private flushed: Link['login'];
  private readonly endedCalls = new Set<string>();
  /** Messages that count as sent, though the server may still refuse them: groups give no sequence. */
  private readonly receivedForGroups = new Set<string>();

  constructor(
    private readonly options: SendingOptions,
    private readonly dependencies: Dependencies,
    private readonly events: Emitter<ConnectionEvents>,
    private readonly link: Link,
  ) {}

  sendMessage(message: ChatMessage): Promise<void> {
    const { clock, uuid } = this.dependencies;
    const packet = chatPacket(message, {
      fp: message.fp ?? uuid(),
      from: this.link.login?.loginUserId ?? message.senderId,
      now: clock.now(),
    });
    const { fp } = packet;
    return new Promise((resolve, reject) => {
      const earlier = this.sends.get(fp);
      earlier?.stopTimer();
      const send = this.track(packet, {
        isStored: true,
        settle: problem => {
          earlier?.settle?.(problem);
          if (problem) reject(problem);
          else resolve();
        },
      });
      this.done.delete(fp);
      this.store(packet).then(
        () => {
          if (!this.link.isLoggedIn) this.events.emit('messageQueued', { fp, message });
        },
        error => {
          if (this.sends.get(fp) === send) this.sends.delete(fp);
          send.settle?.(error);
        },
      );
    });
  }

  /** Resolves once the end of the call is stored. */
  async endCall(typeu: TypeuEnum, payload: { callId?: unknown }): Promise<void> {
    const from = this.link.login?.loginUserId;
    const callId = asText(payload.callId);
    if (callId) this.endedCalls.add(callId);
    await this.store(dataPacket({ typeu, payload, from, fp: this.dependencies.uuid() }));
  }

  sendCommand(typeu: TypeuEnum, payload: object): Promise<void> {
    return new Promise((resolve, reject) => {
      const settle = (problem?: Error) => (problem ? reject(problem) : resolve());
      const loggedIn = this.link.waitUntilLoggedIn();
      loggedIn.catch(reject);
      // It takes its place before the login: the cancel of a call must not pass its invitation.
      this.inTurn(async () => {
        await loggedIn;
        await this.catchUp().catch(logFailedFlush);
        this.writeCommand(typeu, payload, settle);
      }).catch(reject);
    });
  }

  isUnwritten(fp: string): boolean {
    return this.sends.has(fp) && !this.written.has(fp);
  }

  async discard(fp: string): Promise<void> {
    this.done.add(fp);
    this.settle(fp, new Error('Message discarded'));
    await this.dependencies.outbox.delete(fp);
  }

  /** Whoever still waits is told; the stored packets are left to the caller. */
  purge(): void {
    for (const fp of [...this.sends.keys()]) this.settle(fp, connectionLost());
  }

  /** Stored packets wait for the next login, commands no longer than for an answer. */
  pause(): void {
    this.done.clear();
    for (const send of this.sends.values()) {
      if (send.isStored) send.stopTimer();
      else this.startTimer(send, this.options.ackTimeout);
    }
  }

  /** Writes what is stored. Never rejects. */
  flush(): Promise<void> {
    return this.inTurn(() => this.catchUp()).catch(logFailedFlush);
  }

  handleReceived({ fp, dataContent, from = SERVER }: ProtocolPacket): void {
    const name = fp || dataContent;
    if (!name) return;
    this.events.emit('transportAck', name);
    const msgSeq = String(from);
    if (msgSeq !== SERVER) this.events.emit('messageAck', { fp: name, msgSeq });
    const send = this.sends.get(name);
    // Of a request, whose answer is another packet.
    if (!send) return;
    // The server holds it, but may still refuse it: a one-to-one message needs its sequence.
    if (msgSeq === SERVER && send.packet.typeu === TypeuEnum.SINGLE_CHAT) return;
    if (send.packet.typeu === TypeuEnum.GROUP_CHAT) {
      this.receivedForGroups.add(name);
      this.events.emit('groupMessageAck', name);
    }
    this.complete(send).catch(error =>
      logWarn('[TCPConnectionManager] Failed to apply ACK:', error),
    );
  }

  handleError({ dataContent = '' }: ProtocolPacket): void {
    const refusal = readRefusal(dataContent);
    if (!refusal) {
      logWarn('[TCPConnectionManager] Server error:', dataContent);
      return;
    }
    const { code, message, fp, reason } = refusal;
    logWarn(`[TCPConnectionManager] Server error ${code}:`, message);
    if (fp && (this.sends.has(fp) || this.receivedForGroups.has(fp))) {
      this.refuse(fp, reason);
      return;
    }
    if (Number(code) !== QUIET_ERROR) {
      this.events.emit('error', new Error(`Server error ${code}: ${message}`));
    }
  }

  /** For a refusal that names no fingerprint. Returns whether somebody was waiting for it. */
  refuseCommand(typeu: TypeuEnum, reason: string): boolean {
    const send = [...this.sends.values()].find(({ packet }) => packet.typeu === typeu);
    if (send) this.refuse(send.packet.fp, reason);
    return send !== undefined;
  }

  private store(packet: DataPacket): Promise<void> {
    const stored = this.dependencies.outbox.enqueue(packet);
    const isStored = stored.then(
      () => true,
      () => false,
    );
    this.queued.add(packet.fp);
    this.inTurn(async () => {
      const isDue = await isStored;
      this.queued.delete(packet.fp);
      if (!isDue) return;
      await this.catchUp();
      if (this.link.isLoggedIn) this.writeOnce(packet);
    }).catch(logFailedFlush);
    return stored;
  }

  /** Writes the outbox and what has no answer yet, unless that was done under this login. */
  private async catchUp(): Promise<void> {
    while (this.link.isLoggedIn && this.flushed !== this.link.login) {
      const { login } = this.link;
      const stored = await this.dependencies.outbox.listOrdered();
      // After a new login these rows may be out of date.
      if (this.link.login !== login) continue;
      for (const { fingerPrint: fp, protocol } of stored) {
        if (!this.queued.has(fp)) this.writeOnce({ ...protocol, fp });
      }
      // The former connection may have lost their receipts: the server carries out each once.
      for (const send of [...this.sends.values()]) {
        if (!send.isStored) this.repeat(send, this.options.ackTimeout);
      }
      this.flushed = login;
    }
  }

  /** A stored packet, once on each connection. */
  private writeOnce(stored: DataPacket): void {
    const { fp } = stored;
    if (this.done.has(fp)) return;
    if (!this.isOwn(stored.from)) {
      this.drop(fp);
      return;
    }
    const packet = { ...stored, from: stored.from ?? this.link.login?.loginUserId };
    const send = this.sends.get(fp) ?? this.track(packet, { isStored: true });
    send.packet = packet;
    try {
      this.link.write(packet);
    } catch (error) {
      if (error instanceof FrameTooLargeError) {
        // It would keep everything behind it from leaving.
        this.refuse(fp, '消息内容过长');
        return;
      }
      // Whatever comes next takes this one along.
      this.flushed = undefined;
      throw error;
    }
    this.done.add(fp);
    this.written.add(fp);
    this.startTimer(send, this.options.ackTimeout);
    this.dependencies.outbox
      .markAttempt(fp)
      .catch(error => logWarn('[TCPConnectionManager] Failed to count attempt:', error));
  }

  private writeCommand(typeu: TypeuEnum, payload: object, settle: Send['settle']): void {
    const from = this.link.isLoggedIn ? this.link.login?.loginUserId : undefined;
    if (!from) throw new Error('TCP not logged in: cannot send group command');
    const packet = dataPacket({ typeu, payload, from, fp: this.dependencies.uuid() });
    logDebug('[TCPConnectionManager] Command:', typeu, packet.fp);
    const send = this.track(packet, { isStored: false, settle });
    this.link.tryWrite(packet, 'Failed to send command');
    this.startTimer(send, this.options.ackTimeout);
  }

  /** A packet that another account left behind must not go out under this login. */
  private isOwn(from: string | undefined): boolean {
    const sender = extractPureUserId(from);
    return (
      !sender ||
      sender === extractPureUserId(this.link.login?.userId) ||
      this.dependencies.ownIds().includes(sender)
    );
  }

  private track(packet: DataPacket, send: Pick<Send, 'isStored' | 'settle'>): Send {
    const tracked: Send = { ...send, packet, retries: 0, stopTimer: () => {} };
    this.sends.set(packet.fp, tracked);
    return tracked;
  }

  private startTimer(send: Send, milliseconds: number): void {
    send.stopTimer();
    send.stopTimer = this.dependencies.clock.after(milliseconds, () => this.unanswered(send));
  }

  private unanswered(send: Send): void {
    const { ackTimeout, maxRetries } = this.options;
    const { fp } = send.packet;
    if (!this.link.isLoggedIn) {
      this.settle(fp, connectionLost());
    } else if (send.retries < maxRetries) {
      send.retries += 1;
      logDebug('[TCPConnectionManager] Retry:', fp, send.retries);
      this.repeat(send, ackTimeout * send.retries);
    } else if (!send.isStored && this.link.isSilent) {
      // The connection is about to be given up, and the next may have the answer.
      this.startTimer(send, ackTimeout);
    } else {
      this.settle(fp, new Error('Message send timeout after max retries'));
      // The next login sends it once more.
      if (send.isStored) this.track(send.packet, { isStored: true });
      this.events.emit('messageFailed', fp);
    }
  }

  private repeat(send: Send, patience: number): void {
    if (!send.isStored && this.isOfEndedCall(send.packet)) {
      this.settle(send.packet.fp, connectionLost());
      return;
    }
    this.link.tryWrite(send.packet, 'Failed to send again');
    this.startTimer(send, patience);
  }

  /** An invitation that comes behind the end of its call lets a phone ring for nobody. */
  private isOfEndedCall({ dataContent = '' }: DataPacket): boolean {
    const { callId } = asFields(parseOrNothing(dataContent));
    return this.endedCalls.has(asText(callId) ?? '');
  }

  private refuse(fp: string, reason: string): void {
    this.drop(fp);
    this.settle(fp, new MessageRejectedError(reason));
    this.events.emit('messageFailed', fp);
  }

  private drop(fp: string): void {
    this.dependencies.outbox
      .delete(fp)
      .catch(error => logWarn('[TCPConnectionManager] Failed to drop rejected message:', error));
  }

  /** The stored packet goes first: whoever marks the message as sent finds none left. */
  private async complete(send: Send): Promise<void> {
    const { fp } = send.packet;
    // A slow disk must not turn an accepted message into a failed one.
    send.stopTimer();
    try {
      if (send.isStored) await this.dependencies.outbox.delete(fp);
    } catch (error) {
      this.startTimer(send, this.options.ackTimeout);
      throw error;
    }
    this.settle(fp);
  }

  private settle(fp: string, problem?: Error): void {
    const send = this.sends.get(fp);
    this.sends.delete(fp);
    send?.stopTimer();
    send?.settle?.(problem);
  }
}

const logFailedFlush = (error: unknown) =>
  logWarn('[TCPConnectionManager] Message outbox flush failed:', error);

/**
 * Null when the text is not JSON. The message may be JSON again, with the fingerprint inside: then
 * there is no reason that anybody could read.
 */
function readRefusal(text: string) {
  const answer = text ? parseOrNothing(text) : {};
  if (answer === undefined) return null;
  const { errorCode: code, errorMsg, fp } = asFields(answer);
  const message = asText(errorMsg) ?? (text || 'Server error');
  const inner = parseOrNothing(message);
  return {
    code,
    message,
    reason: isFields(inner) ? '' : message,
    fp: asText(fp) ?? asText(asFields(inner).fp),
  };
}
