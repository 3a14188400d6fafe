import TcpSocket from 'react-native-tcp-socket';
import type { ConnectTcp } from './tcp.types';

export const connectTcp: ConnectTcp = (options, handlers) => {
  let isOver = false;
  const live =
    <Args extends unknown[]>(handler: (...args: Args) => void) =>
    (...args: Args) => {
      if (!isOver) handler(...args);
    };
  // The library's native half goes by this name.
  const checked = { ...options, rejectUnauthorized: options.tlsCheckValidity };
  const socket = options.tls
    ? TcpSocket.connectTLS(checked, live(handlers.onConnect))
    : TcpSocket.createConnection(options, live(handlers.onConnect));
  socket.on(
    'data',
    live(data => handlers.onData(typeof data === 'string' ? new TextEncoder().encode(data) : data)),
  );
  socket.on('error', live(handlers.onError));
  socket.on(
    'close',
    live(() => {
      isOver = true;
      handlers.onClose();
    }),
  );
  return {
    write: bytes => {
      socket.write(bytes);
    },
    destroy: () => {
      isOver = true;
      socket.destroy();
    },
  };
};
