import { connect } from 'node:net';
import type { ConnectTcp } from '../src/platform/types';

/** The platform's interface straight over Node's sockets. */
export const connectTcp: ConnectTcp = ({ host, port }, handlers) => {
  const socket = connect({ host, port, noDelay: true }, handlers.onConnect);
  socket.on('data', handlers.onData);
  socket.on('error', handlers.onError);
  return { write: bytes => socket.write(bytes), destroy: () => socket.destroy() };
};
