/** The socket to the server: connecting, login, heartbeat, and reconnection when it is lost. */
import type { Emitter } from '../../core/async/emitter';
import { logError, logWarn } from '../../core/log';
import { asFields, type Fields } from '../../core/read';
import type { TcpOptions, TcpSocket } from '../../platform/network/tcp.types';
import type { Dependencies } from './dependencies';
import { connectionLost, isTransientSocketError } from './errors';
import { HEARTBEAT, loginPacket } from './payloads';
import type { ProtocolPacket } from './protocol';
import type { ConnectionEvents, ConnectionState } from './types';
import { encodePacket, type PacketDecoder, packetDecoder } from './wire';

const ANSWER_TIMEOUT = 10_000;
const MAX_MISSED_HEARTBEATS = 3;
const LONGEST_BACK_OFF = 60_000;

export interface LinkOptions extends TcpOptions {
  heartbeatInterval: number;
  reconnectMaxAttempts: number;
}

interface LinkListener {
  onPacket(packet: ProtocolPacket): void;
  onLoggedIn(): void;
  /** Comes before the change of state is announced. */
  onLoggedOut(): void;
}

interface Login {
  userId: string;
  loginUserId: string;
  token: string;
}

/** A promise that somebody else settles, or its time-out. */
interface Wait {
  promise: Promise<void>;
  end(problem?: Error): void;
}

export class Link {
  state: ConnectionState = 'disconnected';
  /** On the current connection. */
  isLoggedIn = false;
  /** From the attempt until the connection ends; a new object for each login. */
  login?: Login;

  /** Whatever an older line than this one still reports is ignored. */
  private line?: { socket?: TcpSocket; decoder?: PacketDecoder };
  private connecting?: Wait;
  private loggingIn?: Wait;
  private readonly loginWaits = new Set<Wait>();
  private reconnectAttempts = 0;
  private lastHeartbeatResponse = 0;
  private missedHeartbeats = 0;
  private stopHeartbeat = () => {};
  private cancelReconnect = () => {};

  constructor(
    private readonly options: LinkOptions,
    private readonly dependencies: Dependencies,
    private readonly events: Emitter<ConnectionEvents>,
    private readonly listener: LinkListener,
  ) {}

  connect(): Promise<void> {
    if (this.state === 'connected') return Promise.resolve();
    if (this.connecting) return this.connecting.promise;
    this.cancelReconnect();
    const connecting = this.wait(() => this.lose(new Error('Connection timeout')));
    this.connecting = connecting;
    this.open();
    return connecting.promise;
  }

  logIn(userId: string, token: string): Promise<void> {
    if (this.isLoggedIn && this.login?.userId === userId && this.login.token === token) {
      return Promise.resolve();
    }
    if (this.loggingIn) return this.loggingIn.promise;
    if (this.state !== 'connected') return Promise.reject(connectionLost());

    const { clock, os } = this.dependencies;
    const loginUserId = `${userId}-${os === 'ios' ? 3 : 4}`;
    this.login = { userId, loginUserId, token };
    // A server that leaves a login unanswered may be out of reach: the next attempt takes a new socket.
    const loggingIn = this.wait(() => this.lose(new Error('Login timeout')));
    this.loggingIn = loggingIn;
    this.tryWrite(loginPacket({ loginUserId, token, now: clock.now() }), 'Failed to send login');
    return loggingIn.promise;
  }

  handleLoginAck({ dataContent = '{}' }: ProtocolPacket): void {
    let answer: Fields;
    try {
      answer = asFields(JSON.parse(dataContent));
    } catch (error) {
      logError('[TCPConnectionManager] Failed to parse login ack:', error);
      return;
    }
    this.events.emit('loginAck', answer);
    const { loggingIn } = this;
    if (!loggingIn) return;
    this.loggingIn = undefined;
    if (answer.code !== 0) {
      loggingIn.end(new Error(`Login failed with code: ${answer.code}`));
      return;
    }
    this.isLoggedIn = true;
    this.startHeartbeat();
    this.listener.onLoggedIn();
    loggingIn.end();
    this.endLoginWaits();
  }

  waitUntilLoggedIn(): Promise<void> {
    if (this.isLoggedIn) return Promise.resolve();
    if (this.state !== 'connected') {
      return Promise.reject(new Error('TCP not connected: cannot send command'));
    }
    const wait = this.wait(() => {
      this.loginWaits.delete(wait);
      wait.end(new Error('TCP login timed out: cannot send command'));
    });
    this.loginWaits.add(wait);
    return wait.promise;
  }

  /** For longer than the server usually takes for a heartbeat. */
  get isSilent(): boolean {
    const silence = this.dependencies.clock.now() - this.lastHeartbeatResponse;
    return silence > 2 * this.options.heartbeatInterval;
  }

  /** A slow line takes a while for a long packet. */
  get isReceiving(): boolean {
    return this.line?.decoder?.isWithinPacket() ?? false;
  }

  handleHeartbeatAck(): void {
    this.lastHeartbeatResponse = this.dependencies.clock.now();
    this.missedHeartbeats = 0;
  }

  disconnect(): void {
    this.end(connectionLost());
    this.reconnectAttempts = 0;
    this.setState('disconnected');
    this.events.emit('disconnected');
  }

  forceReconnect(): void {
    this.end(connectionLost());
    this.reconnectAttempts = 0;
    this.setState('disconnected');
    this.reconnect();
  }

  /** May throw when the socket has just closed. */
  write(packet: ProtocolPacket): void {
    this.line?.socket?.write(encodePacket(packet));
  }

  /** For packets that are repeated, or asked for again, when they don't arrive. */
  tryWrite(packet: ProtocolPacket, problem: string): void {
    try {
      this.write(packet);
    } catch (error) {
      logWarn(`[TCPConnectionManager] ${problem}:`, error);
    }
  }

  private open(): void {
    const line: Link['line'] = {};
    this.line = line;
    const ifCurrent =
      <Args extends unknown[]>(handle: (...args: Args) => void) =>
      (...args: Args) => {
        if (this.line === line) handle(...args);
      };
    const decoder = packetDecoder(ifCurrent(packet => this.listener.onPacket(packet)));
    line.decoder = decoder;
    this.setState('connecting');
    if (this.line !== line) return;
    try {
      const { host, port, tls, tlsCheckValidity } = this.options;
      line.socket = this.dependencies.connectTcp(
        { host, port, tls, tlsCheckValidity },
        {
          onConnect: ifCurrent(() => this.opened()),
          onData: ifCurrent(chunk => {
            try {
              decoder.feed(chunk);
              // The answer to a heartbeat comes behind the rest of the packet.
              if (this.isReceiving) this.missedHeartbeats = 0;
            } catch (error) {
              this.fail(error);
            }
          }),
          onError: ifCurrent(error => this.fail(error)),
          onClose: ifCurrent(() => this.lose(connectionLost())),
        },
      );
    } catch (error) {
      this.fail(error);
    }
  }

  private opened(): void {
    const { connecting } = this;
    this.connecting = undefined;
    this.reconnectAttempts = 0;
    connecting?.end();
    this.setState('connected');
  }

  /** Phones don't report a close after every error, so an error ends the connection by itself. */
  private fail(problem: unknown): void {
    const error = problem instanceof Error ? problem : new Error(String(problem));
    if (isTransientSocketError(error)) {
      logWarn('[TCPConnectionManager] Transient socket error:', error);
    } else {
      logError('[TCPConnectionManager] Socket error:', error);
    }
    this.setState('error');
    this.events.emit('error', error);
    this.lose(error);
  }

  /** The connection ended and nobody asked for it. */
  private lose(reason: Error): void {
    if (this.state === 'disconnected' || this.state === 'reconnecting') return;
    this.end(reason);
    this.setState('disconnected');
    this.reconnect();
  }

  private end(reason: Error): void {
    const { line, connecting, loggingIn, isLoggedIn } = this;
    this.line = this.connecting = this.loggingIn = this.login = undefined;
    this.isLoggedIn = false;
    this.stopHeartbeat();
    this.cancelReconnect();
    line?.socket?.destroy();
    connecting?.end(reason);
    loggingIn?.end(reason);
    this.endLoginWaits(new Error('TCP connection lost: cannot send command'));
    if (isLoggedIn) this.listener.onLoggedOut();
  }

  /** After a random part of a span that doubles, so that the clients of a restarted server spread out. */
  private reconnect(): void {
    // A listener may have connected meanwhile.
    if (this.state !== 'disconnected') return;
    if (this.reconnectAttempts >= this.options.reconnectMaxAttempts) {
      this.events.emit('reconnectFailed');
      return;
    }
    const { clock, random } = this.dependencies;
    const longest = Math.min(1000 * 2 ** this.reconnectAttempts, LONGEST_BACK_OFF);
    this.reconnectAttempts += 1;
    this.cancelReconnect = clock.after(Math.floor(random() * longest), () => {
      this.connect().catch(error =>
        logWarn('[TCPConnectionManager] Reconnect attempt failed:', error),
      );
    });
    this.setState('reconnecting');
  }

  private startHeartbeat(): void {
    const { clock } = this.dependencies;
    const { heartbeatInterval } = this.options;
    const beat = () => {
      this.stopHeartbeat = clock.after(heartbeatInterval, beat);
      this.beat();
    };
    this.stopHeartbeat();
    this.handleHeartbeatAck();
    this.stopHeartbeat = clock.after(heartbeatInterval, beat);
  }

  private beat(): void {
    try {
      this.write(HEARTBEAT);
    } catch (error) {
      logError('[TCPConnectionManager] Failed to send heartbeat:', error);
    }
    if (this.isSilent) this.missedHeartbeats += 1;
    if (this.missedHeartbeats >= MAX_MISSED_HEARTBEATS) {
      logWarn('[TCPConnectionManager] Missed too many heartbeats, reconnecting');
      this.lose(connectionLost());
    }
  }

  private setState(state: ConnectionState): void {
    if (state === this.state) return;
    this.state = state;
    this.events.emit('stateChange', state);
  }

  private endLoginWaits(problem?: Error): void {
    const waits = [...this.loginWaits];
    this.loginWaits.clear();
    for (const wait of waits) wait.end(problem);
  }

  private wait(onTimeout: () => void): Wait {
    const cancel = this.dependencies.clock.after(ANSWER_TIMEOUT, onTimeout);
    let end: Wait['end'] = () => {};
    const promise = new Promise<void>((resolve, reject) => {
      end = problem => {
        cancel();
        if (problem) reject(problem);
        else resolve();
      };
    });
    return { promise, end };
  }
}
