/**
 * Lets a page be a TCP server, for other pages of this service.
 *
 * While a WebSocket at "/tcp/listen?userId=…&token=…" is open, a port on loopback listens, and
 * anybody may call it through the relay, as in a local network. The first text on the socket is
 * {host, port}; each further one announces a connection as {id, address}.
 * "/tcp/accept?id=…" takes that connection, once, and carries it as "/tcp" does.
 */
import { randomUUID } from 'node:crypto';
import { type AddressInfo, createServer, type Socket } from 'node:net';
import type { WebSocket } from 'ws';
import type { Accounts } from '../context';
import { signedInUser } from '../frames';
import type { Sockets } from '../http';
import { carry, relay } from './relay';

const LOOPBACK = '127.0.0.1';
/** Of one user: a move of data needs one, and a page that was reloaded leaves its last for a while. */
const MOST_LISTENERS = 4;
/** Of one listener, taken or not. */
const MOST_CONNECTIONS = 8;
const TAKEN_WITHIN = 10_000;

/** `known` names the service's own ports. */
export function relaySockets(
  accounts: Accounts,
  known: () => { host: string; ports: readonly number[] },
): Sockets {
  const listeners = new Map<WebSocket, string>();
  const ports = new Set<number>();
  const untaken = new Map<string, Socket>();

  function listen(page: WebSocket, query: URLSearchParams): void {
    const userId = signedInUser(page, query, accounts);
    if (!userId) return;
    const own = [...listeners.values()].filter(id => id === userId);
    if (own.length >= MOST_LISTENERS) {
      page.close(4001, 'EMFILE');
      return;
    }
    listeners.set(page, userId);
    const server = createServer({ pauseOnConnect: true, noDelay: true }, tcp => {
      const id = randomUUID();
      untaken.set(id, tcp);
      tcp.on('error', () => tcp.destroy());
      setTimeout(() => untaken.delete(id) && tcp.destroy(), TAKEN_WITHIN).unref();
      page.send(JSON.stringify({ id, address: tcp.remoteAddress }));
    });
    server.maxConnections = MOST_CONNECTIONS;
    server.on('error', (error: NodeJS.ErrnoException) => page.close(4001, error.code));
    let port = 0;
    server.listen(0, LOOPBACK, () => {
      port = (server.address() as AddressInfo).port;
      ports.add(port);
      page.send(JSON.stringify({ host: LOOPBACK, port }));
    });
    page.on('close', () => {
      listeners.delete(page);
      ports.delete(port);
      server.close();
    });
  }

  function accept(page: WebSocket, query: URLSearchParams): void {
    const id = query.get('id') ?? '';
    const tcp = untaken.get(id);
    untaken.delete(id);
    if (!tcp || tcp.destroyed) {
      page.close(4001, 'ECONNRESET');
      return;
    }
    page.send('open');
    carry(page, tcp);
    tcp.resume();
  }

  return {
    '/tcp': (page, query) => {
      const port = Number(query.get('port'));
      relay(page, query, ports.has(port) ? { host: LOOPBACK, ports: [port] } : known());
    },
    '/tcp/listen': listen,
    '/tcp/accept': accept,
  };
}
