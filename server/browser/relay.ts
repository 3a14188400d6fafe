/**
 * Carries a browser's TCP connections: one WebSocket at "/tcp?port=…" for each.
 *
 * The service sends the text "open" once the connection stands; from then on both sides send bytes,
 * in any portions. The connection's end closes the WebSocket with 1000, a failure with 4001 and its
 * name ("ECONNREFUSED") as the reason. Only this machine's known ports can be reached, without TLS.
 */
import { connect, type Socket } from 'node:net';
import type { WebSocket } from 'ws';

/** Waiting to leave for the browser: above this the TCP side pauses. */
const HIGH_WATER = 4 * 1024 * 1024;
const LOW_WATER = 1024 * 1024;

export function relay(
  socket: WebSocket,
  query: URLSearchParams,
  { host, ports }: { host: string; ports: readonly number[] },
): void {
  const port = Number(query.get('port'));
  if (!ports.includes(port) || query.has('tls')) {
    socket.close(4001, 'EACCES');
    return;
  }
  const tcp = connect({ port, host, noDelay: true });
  socket.pause();
  tcp.on('connect', () => {
    socket.send('open');
    socket.resume();
  });
  carry(socket, tcp);
}

/** Passes on what either side says, no faster than the other takes it, until one of them ends. */
export function carry(socket: WebSocket, tcp: Socket): void {
  socket.on('message', (bytes: Buffer) => {
    if (tcp.write(bytes) || socket.isPaused) return;
    socket.pause();
    tcp.once('drain', () => socket.resume());
  });
  tcp.on('data', bytes => {
    socket.send(bytes, () => {
      if (tcp.isPaused() && socket.bufferedAmount < LOW_WATER) tcp.resume();
    });
    if (socket.bufferedAmount > HIGH_WATER) tcp.pause();
  });

  function close(code: number, reason?: string): void {
    // A paused socket would wait for the browser's answer without hearing it.
    socket.resume();
    socket.close(code, reason);
  }
  tcp.on('end', () => close(1000));
  tcp.on('error', (error: NodeJS.ErrnoException) => close(4001, error.code));
  // A page's last words are still delivered.
  socket.on('close', code =>
    code === 1000 && !tcp.connecting ? tcp.destroySoon() : tcp.destroy(),
  );
  socket.on('error', () => tcp.destroy());
}
