import { once } from 'node:events';
import { type AddressInfo, createServer, type Server } from 'node:net';
import { Hono } from 'hono';
import { WebSocket } from 'ws';
import { createHttpServer, type HttpServer } from '../http';
import { relay } from './relay';

/** Below the ports that programs are given, and of no use to any. */
const CLOSED_PORT = 1;

let echo: Server;
let echoPort: number;
let http: HttpServer;
let address: string;

beforeAll(async () => {
  echo = createServer(socket => socket.pipe(socket)).listen(0, '127.0.0.1');
  await once(echo, 'listening');
  echoPort = (echo.address() as AddressInfo).port;
  const sockets = {
    '/tcp': (socket: WebSocket, query: URLSearchParams) =>
      relay(socket, query, { host: '127.0.0.1', ports: [echoPort, CLOSED_PORT] }),
  };
  http = createHttpServer(new Hono(), sockets, undefined, console.error);
  address = await http.listen(0, '127.0.0.1');
});
afterAll(async () => {
  await http.close();
  echo.close();
});

const open = (port: number, origin = address) =>
  new WebSocket(`${address.replace('http', 'ws')}/tcp?port=${port}`, { origin });

test('bytes arrive whole and in order, also when both sides are slow', async () => {
  const sent = Buffer.alloc(12 * 1024 * 1024);
  for (let at = 0; at < sent.length; at += 4) sent.writeUInt32BE(at, at);
  const socket = open(echoPort);
  const [first] = await once(socket, 'message');
  expect(String(first)).toBe('open');

  const received: Buffer[] = [];
  const all = new Promise<void>(resolve => {
    let size = 0;
    socket.on('message', (chunk: Buffer) => {
      received.push(chunk);
      size += chunk.length;
      if (size === sent.length) resolve();
    });
  });
  for (let at = 0; at < sent.length; at += 1_000_000)
    socket.send(sent.subarray(at, at + 1_000_000));
  await all;

  expect(Buffer.concat(received).equals(sent)).toBe(true);
  socket.close();
});

test('a refused connection and an unknown port close with the reason', async () => {
  const reasonOf = async (port: number) => {
    const [code, reason] = await once(open(port), 'close');
    return [code, String(reason)];
  };
  expect(await reasonOf(CLOSED_PORT)).toEqual([4001, 'ECONNREFUSED']);
  expect(await reasonOf(22)).toEqual([4001, 'EACCES']);
});

test('another site’s page is not let in', async () => {
  const [error] = await once(open(echoPort, 'http://elsewhere.example'), 'error');
  expect(error.message).toContain('403');
});
