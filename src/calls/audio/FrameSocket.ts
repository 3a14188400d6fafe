/** A WebSocket for frames that keeps itself up: of the relay, of a video room, of a persona. */
import { type Deferred, deferred } from '../../core/async/deferred';
import { onOtherNetwork } from '../../core/device/otherNetwork';
import type { Fields } from '../../core/read';
import {
  CLOSED_FOR_GOOD,
  decode,
  encode,
  encodeControl,
  FrameType,
  readControl,
} from './frameCodec';
import { RingBuffer } from './RingBuffer';

const OPEN_TIMEOUT = 10_000;
const HEARTBEAT_INTERVAL = 30_000;

/** Close codes. The server waits longer for whoever comes back; without a code, a phone says goodbye. */
const GOODBYE = 1000;
const BACK_SOON = 4001;

interface Options {
  /** Asked for each attempt. It may hold a token, so it stands in no error and no log. */
  address(): string | Promise<string>;
  /** The pause before each further attempt, counted anew once the socket was open. */
  retryDelays?: readonly number[];
  /** No further attempt is planned this long after the loss. */
  retryWindow?: number;
  /** So many frames of sound, the newest, wait between two attempts, or also during them. */
  queue?: { limit: number; whileOpening: boolean };
  /** A server that says nothing for this long after a heartbeat counts as lost. */
  pongTimeout?: number;
  /** It need not answer heartbeats: its silence says nothing on a line where it never did. */
  isPongOptional?: boolean;
  onAudio?(frame: Uint8Array): void;
  onControl?(control: Fields): void;
  /** It has given up, or the server has sent it away with these words. Never after `disconnect`. */
  onLost(refusal?: string): void;
}

type Timer = ReturnType<typeof setTimeout>;

/** Serves once: after `disconnect` or the loss it stays closed. */
export class FrameSocket {
  private state: 'waiting' | 'opening' | 'open' | 'over' = 'waiting';
  private socket?: WebSocket;
  /** Of the attempt under way, or of the one that has succeeded. */
  private opening?: Deferred;
  private readonly queued?: RingBuffer<Uint8Array>;
  private retries = 0;
  private lostAt = 0;
  /** What is waited for: the opening, the next attempt or the pong. */
  private deadline?: Timer;
  private heartbeat?: Timer;
  private beatAt = 0;
  private answersHeartbeats = false;
  private readonly stopWatching = onOtherNetwork(() => {
    if (!this.isOpen) return;
    this.abandon('closed');
    this.connect().catch(() => {});
  });

  constructor(private readonly options: Options) {
    this.queued = options.queue && new RingBuffer(options.queue.limit);
  }

  get isOpen(): boolean {
    return this.state === 'open';
  }

  /** Joins the attempt under way. After a rejection it goes on trying by itself. */
  connect(): Promise<void> {
    if (this.state === 'over') return Promise.reject(new Error('WebSocket connection closed'));
    if (this.opening) return this.opening.promise;
    const opening = deferred();
    this.opening = opening;
    this.state = 'opening';
    this.waitAtMost(OPEN_TIMEOUT);
    Promise.resolve()
      .then(this.options.address)
      .then(address => this.opening === opening && this.open(address))
      .catch(() => this.opening === opening && this.fail('failed'));
    return opening.promise;
  }

  disconnect(): void {
    this.stopWatching();
    this.abandon('closed', GOODBYE);
    this.queued?.clear();
    this.state = 'over';
  }

  sendAudioFrame(frame: Uint8Array): void {
    const { state, options, queued } = this;
    if (state === 'open') {
      this.socket?.send(encode(FrameType.AUDIO_C2S, frame));
    } else if (state === 'waiting' || (state === 'opening' && options.queue?.whileOpening)) {
      queued?.enqueue(frame);
    }
  }

  /** Never waits: later it would mean something else. */
  sendControl(control: object): void {
    if (this.isOpen) this.socket?.send(encodeControl(FrameType.CONTROL_C2S, control));
  }

  private open(address: string): void {
    const socket = new WebSocket(address);
    this.socket = socket;
    socket.binaryType = 'arraybuffer';
    socket.onopen = () => {
      if (this.socket === socket) this.opened();
      // Given up before, when Android could not close it yet.
      else socket.close(this.state === 'over' ? GOODBYE : BACK_SOON);
    };
    socket.onmessage = ({ data }) => this.socket === socket && this.receive(data);
    socket.onerror = () => this.socket === socket && this.fail('failed');
    socket.onclose = ({ code, reason }) => {
      if (this.socket !== socket) return;
      if (code === CLOSED_FOR_GOOD) this.giveUp(reason);
      else this.fail('closed');
    };
  }

  private opened(): void {
    const { queued } = this;
    const { isPongOptional = false } = this.options;
    clearTimeout(this.deadline);
    this.state = 'open';
    this.retries = 0;
    this.answersHeartbeats = !isPongOptional;
    // Shows whether there will be answers.
    if (isPongOptional) this.beat();
    else this.planHeartbeat();
    for (let frame = queued?.dequeue(); frame; frame = queued?.dequeue())
      this.sendAudioFrame(frame);
    this.opening?.resolve();
  }

  private receive(data: ArrayBuffer | string): void {
    if (typeof data === 'string' || data.byteLength === 0) return;
    clearTimeout(this.deadline);
    // Timers stand still while another app is in front, and who listens muted sends nothing else.
    if (Date.now() - this.beatAt > HEARTBEAT_INTERVAL) this.beat();
    const { type, payload } = decode(new Uint8Array(data));
    if (type === FrameType.HEARTBEAT) this.answersHeartbeats = true;
    if (type === FrameType.AUDIO_S2C) this.options.onAudio?.(payload);
    if (type === FrameType.CONTROL_S2C) this.options.onControl?.(readControl(payload));
  }

  private planHeartbeat(): void {
    clearTimeout(this.heartbeat);
    this.beatAt = Date.now();
    this.heartbeat = setTimeout(() => this.beat(), HEARTBEAT_INTERVAL);
  }

  private beat(): void {
    const { pongTimeout } = this.options;
    this.planHeartbeat();
    this.socket?.send(encode(FrameType.HEARTBEAT));
    if (pongTimeout && this.answersHeartbeats) this.waitAtMost(pongTimeout);
  }

  private waitAtMost(timeout: number): void {
    clearTimeout(this.deadline);
    this.deadline = setTimeout(() => this.fail('timeout'), timeout);
  }

  private fail(how: Failure): void {
    const { retryDelays = [], retryWindow = Number.POSITIVE_INFINITY } = this.options;
    this.abandon(how);
    if (this.retries === 0) this.lostAt = Date.now();
    const delay = retryDelays[this.retries++];
    if (delay === undefined || Date.now() - this.lostAt > retryWindow) {
      this.giveUp();
      return;
    }
    this.state = 'waiting';
    this.deadline = setTimeout(() => this.connect().catch(() => {}), delay);
  }

  private giveUp(refusal?: string): void {
    this.disconnect();
    this.options.onLost(refusal);
  }

  /** Whatever this socket still reports is not heard. */
  private abandon(how: Failure, code = BACK_SOON): void {
    const { socket, opening } = this;
    this.socket = undefined;
    this.opening = undefined;
    clearTimeout(this.deadline);
    clearTimeout(this.heartbeat);
    socket?.close(code);
    opening?.reject(new Error(`WebSocket connection ${how}`));
  }
}

type Failure = 'timeout' | 'failed' | 'closed';
