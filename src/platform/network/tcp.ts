import { Platform } from 'react-native';
import TcpSocket from 'react-native-tcp-socket';
import { isNameOf } from './certificate';
import type { ConnectTcp, TcpOptions } from './tcp.types';

export const connectTcp: ConnectTcp = (options, handlers) => {
  let isOver = false;
  const live =
    <Args extends unknown[]>(handler: (...args: Args) => void) =>
    (...args: Args) => {
      if (!isOver) handler(...args);
    };
  /** What a peer says before it is known to be the right one. */
  let early: Uint8Array[] | null = [];
  const onData = live(handlers.onData);
  const onConnect = live(() => {
    const chunks = early ?? [];
    early = null;
    handlers.onConnect();
    for (const chunk of chunks) onData(chunk);
  });
  const onImpostor = live((error: Error) => {
    handlers.onError(error);
    socket.destroy();
  });

  const socket = options.tls
    ? connectTls(options, onConnect, onImpostor)
    : TcpSocket.createConnection(options, onConnect);
  socket.on('data', data => {
    const chunk = typeof data === 'string' ? new TextEncoder().encode(data) : data;
    if (early) early.push(chunk);
    else onData(chunk);
  });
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
      if (early && options.tls) throw new Error('The connection is not open yet');
      socket.write(bytes);
    },
    destroy: () => {
      isOver = true;
      socket.destroy();
    },
  };
};

/** On Android the library checks who signed the certificate, but not whose it is. */
function connectTls(
  options: TcpOptions,
  onConnect: () => void,
  onImpostor: (error: Error) => void,
): TcpSocket.TLSSocket {
  // The library's native half goes by this name.
  const checked = { ...options, rejectUnauthorized: options.tlsCheckValidity };
  const socket = TcpSocket.connectTLS(checked, () => {
    if (Platform.OS !== 'android' || !options.tlsCheckValidity) onConnect();
    else checkName(socket, options.host).then(onConnect, onImpostor);
  });
  return socket;
}

/** The library tells only the common name, and only of an RSA certificate: any other is refused. */
async function checkName(socket: TcpSocket.TLSSocket, host: string): Promise<void> {
  const certificate: { subject?: { CN?: string } } | null = await socket.getPeerCertificate();
  const name = certificate?.subject?.CN ?? '';
  if (!isNameOf(host, name)) throw new Error(`The certificate is for "${name}", not for ${host}`);
}
