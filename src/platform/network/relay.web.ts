/**
 * TCP from a browser, through the relay of the service that serves this page. What is written in one
 * turn leaves together: that is three times as fast as a message for each packet.
 */
import { joined } from '../system/bytes';
import type { TcpHandlers, TcpSocket } from './tcp.types';

const HIGH_WATER = 4 * 1024 * 1024;
/** Bytes. The service takes no message above 1 MB. */
const LONGEST_MESSAGE = 512 * 1024;

export const openRelay = (path: string) =>
  new WebSocket(location.origin.replace(/^http/, 'ws') + path);

export function connectThroughRelay(
  path: string,
  handlers: TcpHandlers,
): TcpSocket & { drained(): Promise<void> } {
  const relay = openRelay(path);
  relay.binaryType = 'arraybuffer';
  let isOver = false;
  let waiting: Uint8Array[] = [];

  const flush = () => {
    const bytes = joined(waiting);
    waiting = [];
    if (relay.readyState !== WebSocket.OPEN) return;
    for (let start = 0; start < bytes.length; start += LONGEST_MESSAGE) {
      relay.send(bytes.subarray(start, start + LONGEST_MESSAGE));
    }
  };

  relay.onmessage = ({ data }) => {
    if (isOver) return;
    // The relay's only text says that the connection behind it stands.
    if (typeof data === 'string') handlers.onConnect();
    else handlers.onData(new Uint8Array(data));
  };
  relay.onclose = ({ code, reason }) => {
    if (isOver) return;
    if (code !== 1000) handlers.onError(new Error(reason || 'ECONNRESET'));
    if (isOver) return;
    isOver = true;
    handlers.onClose();
  };

  return {
    write: bytes => {
      if (relay.readyState !== WebSocket.OPEN) throw new Error('socket is not open');
      if (waiting.push(bytes) === 1) queueMicrotask(flush);
    },
    destroy: () => {
      if (waiting.length > 0) flush();
      isOver = true;
      relay.close(1000);
    },
    async drained() {
      // A WebSocket tells nobody when it has sent something.
      while (relay.readyState === WebSocket.OPEN && relay.bufferedAmount > HIGH_WATER) {
        await new Promise(resolve => setTimeout(resolve, 4));
      }
    },
  };
}
