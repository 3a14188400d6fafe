/*
 * Tests which certificate names `connectTcp` accepts on Android, where it compares the name
 * itself. An event emitter plays the TLS socket, and the order of the handlers' calls is compared
 * with what each case expects.
 */
import { EventEmitter } from 'node:events';
import { Platform } from 'react-native';
import TcpSocket from 'react-native-tcp-socket';
import { connectTcp } from './tcp';

afterEach(() => jest.restoreAllMocks());

const ACCEPTED = ['connect', 'data'];
const REFUSED = ['error', 'close'];

// The star stands for one label with at least two after it, and never for part of a numeric
// address. A missing name counts as an empty one.
test.each([
  ['im.example.com', 'IM.example.com', ACCEPTED],
  ['im.example.com', '*.example.com', ACCEPTED],
  ['im.example.com', 'im.example.com.evil.org', REFUSED],
  ['a.im.example.com', '*.example.com', REFUSED],
  ['example.com', '*.com', REFUSED],
  ['10.0.0.5', '*.0.0.5', REFUSED],
  ['im.example.com', undefined, REFUSED],
])('Android, calling %s, meets a valid certificate for %s', async (host, name, expected) => {
  jest.replaceProperty(Platform, 'OS', 'android');
  const socket = Object.assign(new EventEmitter(), {
    getPeerCertificate: async () => ({ subject: { CN: name } }),
    // A refusal destroys the socket after the error, which gives "error" and then "close".
    destroy: () => socket.emit('close'),
  });
  jest.spyOn(TcpSocket, 'connectTLS').mockImplementation((_, onConnect) => {
    socket.once('secureConnect', () => onConnect?.());
    return socket as unknown as TcpSocket.TLSSocket;
  });

  const heard: string[] = [];
  connectTcp(
    { host, port: 8903, tls: true, tlsCheckValidity: true },
    {
      onConnect: () => heard.push('connect'),
      onData: () => heard.push('data'),
      onError: () => heard.push('error'),
      onClose: () => heard.push('close'),
    },
  );
  socket.emit('secureConnect');
  // The name is still being checked here, so the data is held back: delivered after "connect", or
  // not at all.
  socket.emit('data', new Uint8Array([1]));
  // A timer runs after the pending promises, so the check has ended by then.
  await new Promise(resolve => setTimeout(resolve, 0));
  expect(heard).toEqual(expected);
});
