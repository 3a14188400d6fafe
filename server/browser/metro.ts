/** Passes on what Metro serves while the app is developed: its pages get the service's own address. */
import type { IncomingMessage } from 'node:http';
import { connect } from 'node:net';
import type { Duplex } from 'node:stream';
import { Hono } from 'hono';
import type { EnvironmentSettings } from '../../src/platform/system/environment.types';
import { withSettings } from './web';

export function metroRoutes(metro: string, settings: (host: string) => EnvironmentSettings): Hono {
  return new Hono().all('*', async ({ req }) => {
    const { pathname, search } = new URL(req.url);
    const isRead = req.method === 'GET' || req.method === 'HEAD';
    const reply = await fetch(metro + pathname + search, {
      method: req.method,
      headers: { Accept: req.header('Accept') ?? '*/*' },
      body: isRead ? undefined : await req.arrayBuffer(),
    });
    const type = reply.headers.get('Content-Type') ?? '';
    const body = type.startsWith('text/html')
      ? withSettings(await reply.text(), settings(req.header('Host') ?? ''))
      : reply.body;
    return new Response(body, { status: reply.status, headers: { 'Content-Type': type } });
  });
}

/** Fast refresh speaks over a WebSocket. */
export function tunnelToMetro(metro: string, request: IncomingMessage, socket: Duplex): void {
  const { hostname, port, host } = new URL(metro);
  const headers = { ...request.headers, host, origin: metro };
  const upstream = connect({ host: hostname, port: Number(port) }, () => {
    const lines = Object.entries(headers).map(([name, value]) => `${name}: ${value}`);
    upstream.write(`GET ${request.url} HTTP/1.1\r\n${lines.join('\r\n')}\r\n\r\n`);
    upstream.pipe(socket).pipe(upstream);
  });
  upstream.on('error', () => socket.destroy());
  socket.on('error', () => upstream.destroy());
}
