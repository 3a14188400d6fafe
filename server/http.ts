/** Listens for requests and WebSockets of the phones' pages. */
import { once } from 'node:events';
import type { Server } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { createAdaptorServer } from '@hono/node-server';
import type { Hono } from 'hono';
import { type WebSocket, WebSocketServer } from 'ws';
import { MINUTE } from '../src/core/time/durations';
import { tunnelToMetro } from './browser/metro';
import { isWelcome } from './browser/origins';

/** Bytes. Each socket can hold as much, of a message that never ends. */
const LARGEST_MESSAGE = 1024 * 1024;

/** Milliseconds. Whoever sends nothing for so long in the middle of a request has gone. */
const SILENCE = 2 * MINUTE;

/** By path. One that ends in "/" takes every path below it. */
export type Sockets = Record<
  string,
  (socket: WebSocket, query: URLSearchParams, path: string) => void
>;

export interface HttpServer {
  /** Resolves with the address: port 0 asks for a free one. */
  listen(port: number, host: string): Promise<string>;
  close(): Promise<void>;
}

export function createHttpServer(
  app: Hono,
  sockets: Sockets,
  metro: string | undefined,
  log: (line: string) => void,
  silence = SILENCE,
): HttpServer {
  const servers: Server[] = [];
  const webSockets = new WebSocketServer({
    noServer: true,
    perMessageDeflate: false,
    maxPayload: LARGEST_MESSAGE,
  });

  return {
    async listen(port, host) {
      const server = createAdaptorServer({
        fetch: app.fetch,
        // Tests run in the same process and keep their own Request and Response.
        overrideGlobalObjects: false,
      }) as Server;
      // After the usual 5 s, a busy process closes a connection on which a request waits unread.
      server.keepAliveTimeout = 5 * MINUTE;
      // A large file over a slow line takes longer than the usual 5 minutes.
      server.requestTimeout = 0;
      server.timeout = silence;
      server.on('request', (request, reply) => {
        // Who has said all waits for the answer, however long that takes.
        reply.on('timeout', () => {
          if (!request.complete) request.destroy();
        });
      });
      server.on('upgrade', (request, socket, head) => {
        // An error that nobody listens for would end the process.
        socket.on('error', () => socket.destroy());
        (socket as Socket).setTimeout(0);
        const address = URL.parse(request.url ?? '', 'http://service');
        if (!address) return void socket.destroy();
        const { pathname, searchParams } = address;
        const [, accept] = Object.entries(sockets).find(([path]) => leadsTo(path, pathname)) ?? [];
        const isWelcomeHere = isWelcome(request.headers);
        if (isWelcomeHere && !accept && metro) return tunnelToMetro(metro, request, socket);
        if (!isWelcomeHere || !accept) {
          socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n');
          return;
        }
        webSockets.handleUpgrade(request, socket, head, opened => {
          opened.on('error', () => opened.terminate());
          contained(opened, log, () => accept(opened, searchParams, pathname));
        });
      });
      server.listen(port, host);
      await once(server, 'listening');
      servers.push(server);
      return `http://${host}:${(server.address() as AddressInfo).port}`;
    },

    async close() {
      for (const socket of webSockets.clients) socket.terminate();
      await Promise.all(
        servers.map(server => {
          const closed = once(server, 'close');
          server.close();
          server.closeAllConnections();
          return closed;
        }),
      );
    },
  };
}

/** What `accept` or a listener throws would end the process. It ends this socket and no other. */
function contained(socket: WebSocket, log: (line: string) => void, accept: () => void): void {
  const attempt = (act: () => void) => {
    try {
      act();
    } catch (error) {
      log(`[socket] ${error instanceof Error ? error.stack : error}`);
      socket.terminate();
    }
    return true;
  };
  const emit = socket.emit.bind(socket);
  socket.emit = (...event) => attempt(() => emit(...event));
  attempt(accept);
}

const leadsTo = (path: string, asked: string) =>
  path.endsWith('/') ? asked.startsWith(path) : asked === path;
