import { getIpAddressAsync } from 'expo-network';
import TcpSocket from 'react-native-tcp-socket';
import type { ListenerHandlers, ListenTcp } from './tcpServer.types';

export const listenTcp: ListenTcp = async (port, { onConnection, onError }) => {
  const host = await localAddress();
  const server = TcpSocket.createServer(socket => accept(socket, onConnection));
  await new Promise<void>((resolve, reject) => {
    server.once('error', error => reject(asError(error)));
    server.listen({ port, host }, resolve);
  });
  server.on('error', error => onError(asError(error)));
  return { host, port: server.address()?.port ?? port, close: () => void server.close() };
};

async function localAddress(): Promise<string> {
  const address = await getIpAddressAsync().catch(() => '');
  return !address || address === '0.0.0.0' ? '127.0.0.1' : address;
}

function accept(socket: TcpSocket.Socket, onConnection: ListenerHandlers['onConnection']): void {
  let isOver = false;
  /** The library's own `end` does not wait for it, and its "drain" never comes after a close. */
  let lastWrite = Promise.resolve();
  const unwritten = new Set<() => void>();
  const giveUpWriting = () => {
    for (const done of unwritten) done();
  };
  const destroy = () => {
    isOver = true;
    giveUpWriting();
    socket.destroy();
  };

  const handlers = onConnection({
    address: socket.remoteAddress ?? 'unknown',
    write(bytes) {
      lastWrite = new Promise(resolve => {
        const done = () => {
          unwritten.delete(done);
          resolve();
        };
        unwritten.add(done);
        socket.write(bytes, undefined, done);
      });
    },
    drained: () => lastWrite,
    end() {
      isOver = true;
      void lastWrite.then(() => socket.end());
    },
    destroy,
  });
  socket.on('data', data => {
    if (!isOver) handlers.onData(typeof data === 'string' ? new TextEncoder().encode(data) : data);
  });
  socket.on('error', error => isOver || handlers.onError(asError(error)));
  socket.on('close', () => {
    giveUpWriting();
    if (isOver) return;
    isOver = true;
    handlers.onClose();
  });
}

/** The library's native halves report texts. */
const asError = (error: unknown) => (error instanceof Error ? error : new Error(String(error)));
