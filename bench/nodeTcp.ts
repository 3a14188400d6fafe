/*
 * Lets the benchmarks use Node's sockets through the same interface as the app's own, and starts
 * their servers on the loopback address.
 */
import { type AddressInfo, connect, type Server } from 'node:net';
import type { ConnectTcp } from '../src/platform/network/tcp.types';

/** The platform's interface straight over Node's sockets. */
export const connectTcp: ConnectTcp = ({ host, port }, handlers) => {
  const socket = connect({ host, port, noDelay: true }, handlers.onConnect);
  socket.on('data', handlers.onData);
  socket.on('error', handlers.onError);
  return { write: bytes => socket.write(bytes), destroy: () => socket.destroy() };
};

/** Resolves with the port. */
export const listen = (server: Server): Promise<number> =>
  new Promise(resolve => {
    // Port 0 has the system choose a free one, which is known only once the server listens.
    server.listen(0, '127.0.0.1', () => resolve((server.address() as AddressInfo).port));
  });
