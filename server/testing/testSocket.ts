/** A scripted phone's end of a socket for frames. */
import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import { WebSocket } from 'ws';
import {
  decode,
  encode,
  encodeControl,
  FrameType,
  readControl,
} from '../../src/calls/audio/frameCodec';
import type { Fields } from '../../src/core/read';
import { bytesOf, FRAME_SAMPLES, samplesOf } from '../../src/platform/audio/pcm.types';
import type { TestOffice } from './office';

export const frameOf = (level: number) => new Int16Array(FRAME_SAMPLES).fill(level);

export class TestSocket {
  readonly frames: Int16Array[] = [];
  readonly controls: Fields[] = [];
  /** The words with which the service has closed it. */
  readonly refusal: Promise<string>;

  private constructor(private readonly socket: WebSocket) {
    this.refusal = once(socket, 'close').then(([, reason]) => String(reason));
    socket.on('message', (message: Buffer) => {
      const { type, payload } = decode(message);
      if (type === FrameType.AUDIO_S2C) this.frames.push(samplesOf(payload));
      if (type === FrameType.CONTROL_S2C) this.controls.push(readControl(payload));
    });
  }

  static async open({ service }: TestOffice, path: string): Promise<TestSocket> {
    const opened = new TestSocket(new WebSocket(service.httpUrl.replace('http', 'ws') + path));
    await once(opened.socket, 'open');
    return opened;
  }

  speak = (frame: Int16Array) => this.socket.send(encode(FrameType.AUDIO_C2S, bytesOf(frame)));
  tell = (control: object) => this.socket.send(encodeControl(FrameType.CONTROL_C2S, control));
  close = () => this.socket.close(1000);
  /** Without a word, as when the network goes away. */
  breakOff = () => this.socket.terminate();
  hears = (level: number | undefined) =>
    found(() => this.frames.find(([first]) => first === level));
  next = (type: string) => found(() => this.controls.find(control => control.type === type));
}

async function found<Item>(find: () => Item | undefined): Promise<Item> {
  for (const end = performance.now() + 15_000; performance.now() < end; await wait(5)) {
    const item = find();
    if (item) return item;
  }
  throw new Error('it never came');
}
