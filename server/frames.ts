/** The service's end of a socket for frames. */
import type { WebSocket } from 'ws';
import {
  CLOSED_FOR_GOOD,
  decode,
  encode,
  encodeControl,
  FrameType,
  readControl,
} from '../src/calls/audio/frameCodec';
import type { Fields } from '../src/core/read';
import { bytesOf, FRAME_MS, FRAME_SAMPLES, samplesOf } from '../src/platform/audio/pcm.types';
import { isWithin, USUAL } from './bounds';
import type { Accounts } from './context';

/** Two heartbeats have not come. */
const SILENCE_AT_MOST = 70_000;
const PING_INTERVAL = 30_000;
const LONGEST_MESSAGE = 64 * 1024;
const CONTROL = { ...USUAL, text: LONGEST_MESSAGE };
/** Bytes. A phone that leaves so much unread has gone. */
const MOST_UNREAD = 4 * 1024 * 1024;

/** Frames of a minute: so many can have been held up on the way. */
const MOST_AT_ONCE = (60 * 1000) / FRAME_MS;
/** Of one person's, on all phones and in all calls. Then the oldest goes. */
const MOST_SOCKETS = 10;
const socketsOf = new Map<string, Set<WebSocket>>();

interface FrameListeners {
  onAudio?(frame: Int16Array): void;
  onControl?(control: Fields): void;
}

/** Answers heartbeats, and ends a socket whose phone has vanished. */
export function hearFrames(socket: WebSocket, { onAudio, onControl }: FrameListeners): void {
  const silence = setTimeout(() => socket.terminate(), SILENCE_AT_MOST).unref();
  // Behind another app a phone has no heartbeat, since its timers stand still. Its system answers this.
  const pings = setInterval(() => socket.ping(), PING_INTERVAL).unref();
  socket.on('pong', () => silence.refresh());
  socket.on('close', () => {
    clearTimeout(silence);
    clearInterval(pings);
  });
  let [last, left] = [performance.now(), MOST_AT_ONCE];
  socket.on('message', (message: Buffer) => {
    silence.refresh();
    const now = performance.now();
    // Twice as fast as people speak: more is said than sound.
    left = Math.min(left + (2 * (now - last)) / FRAME_MS, MOST_AT_ONCE) - 1;
    last = now;
    if (left < 0) return socket.terminate();
    // A phone that was sent away need not agree to close.
    if (socket.readyState !== socket.OPEN || message.length > LONGEST_MESSAGE) return;
    const { type, payload } = decode(message);
    if (type === FrameType.HEARTBEAT) send(socket, encode(type));
    if (type === FrameType.CONTROL_C2S) {
      const control = readControl(payload);
      if (isWithin(control, CONTROL)) onControl?.(control);
    }
    if (type === FrameType.AUDIO_C2S && payload.length === 2 * FRAME_SAMPLES) {
      onAudio?.(samplesOf(payload));
    }
  });
}

/** A phone that is a second behind gets no more until it has caught up. */
export function sendAudio(socket: WebSocket, frame: Int16Array): void {
  if (socket.bufferedAmount > frame.byteLength * (1000 / FRAME_MS)) return;
  socket.send(encode(FrameType.AUDIO_S2C, bytesOf(frame)));
}

/** Resolves once the frame is on its way, so that a slow phone is waited for. */
export const sendSpeech = (socket: WebSocket, frame: Int16Array) =>
  new Promise<unknown>(resolve =>
    socket.send(encode(FrameType.AUDIO_S2C, bytesOf(frame)), resolve),
  );

export const sendControl = (socket: WebSocket, control: object) =>
  send(socket, encodeControl(FrameType.CONTROL_S2C, control));

function send(socket: WebSocket, frame: Uint8Array): void {
  if (socket.bufferedAmount > MOST_UNREAD) socket.terminate();
  else socket.send(frame);
}

export const sendAway = (socket: WebSocket, reason: string) =>
  socket.close(CLOSED_FOR_GOOD, reason);

/** Who has opened the socket. It is sent away without their own valid token, and when its session ends. */
export function signedInUser(socket: WebSocket, query: URLSearchParams, accounts: Accounts) {
  const session = accounts.sessionOf(query.get('token') ?? '');
  const refuse = () => sendAway(socket, '登录已失效');
  if (session?.accountId !== query.get('userId')) {
    refuse();
    return undefined;
  }
  const stopWatching = accounts.onSessionEnd(({ id }) => id === session.id && refuse());
  const sockets = socketsOf.get(session.accountId) ?? new Set();
  socketsOf.set(session.accountId, sockets.add(socket));
  const [oldest] = sockets;
  if (sockets.size > MOST_SOCKETS) oldest?.terminate();
  socket.on('close', () => {
    stopWatching();
    sockets.delete(socket);
    if (sockets.size === 0) socketsOf.delete(session.accountId);
  });
  return session.accountId;
}

/** What the phone has put after the socket's path. */
export const lastPartOf = (path: string) => path.slice(path.lastIndexOf('/') + 1);
