/** Takes the place of `WebSocket` where a test plays the server and sets the clock. */
import { decode } from '../../src/calls/audio/frameCodec';

export class PlayedSocket {
  static made: PlayedSocket[] = [];
  readonly sent: ReturnType<typeof decode>[] = [];
  onopen = () => {};
  onmessage = (_: { data: ArrayBuffer }) => {};
  onclose = (_: { code?: number; reason?: string }) => {};

  constructor(readonly address: string) {
    PlayedSocket.made.push(this);
  }

  static install(): void {
    PlayedSocket.made = [];
    Object.assign(globalThis, { WebSocket: PlayedSocket });
  }

  static get latest(): PlayedSocket {
    const socket = PlayedSocket.made.at(-1);
    if (!socket) throw new Error('no socket was opened');
    return socket;
  }

  send = (message: Uint8Array) => this.sent.push(decode(message));
  close = jest.fn();
  receive = ({ buffer }: Uint8Array<ArrayBuffer>) => this.onmessage({ data: buffer });
}
