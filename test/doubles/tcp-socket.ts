/** react-native-tcp-socket on Node's own sockets. */
import net from 'node:net';
import tls from 'node:tls';

interface Options {
  host: string;
  port: number;
  tls?: boolean;
  tlsCheckValidity?: boolean;
}

export default {
  createServer: net.createServer,
  createConnection: ({ host, port }: Options, onConnect: () => void) =>
    net.createConnection({ host, port }, onConnect),
  connectTLS: ({ host, port, tlsCheckValidity }: Options, onConnect: () => void) =>
    tls.connect({ host, port, rejectUnauthorized: tlsCheckValidity !== false }, onConnect),
};
