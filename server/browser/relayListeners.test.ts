import { once } from 'node:events';
import { Hono } from 'hono';
import { WebSocket } from 'ws';
import { createHttpServer } from '../http';
import { relaySockets } from './relayListeners';

test('a page reaches another while that listens; a connection is taken once', async () => {
  const sockets = relaySockets(() => ({ host: '127.0.0.1', ports: [] }));
  const http = createHttpServer(new Hono(), sockets, undefined);
  const origin = await http.listen(0, '127.0.0.1');
  const open = (path: string) => new WebSocket(origin.replace('http', 'ws') + path, { origin });
  const next = async (socket: WebSocket) => String((await once(socket, 'message'))[0]);
  const refusal = async (path: string) => String((await once(open(path), 'close'))[1]);

  const listener = open('/tcp/listen');
  const { port } = JSON.parse(await next(listener));
  const caller = open(`/tcp?port=${port}`);
  const [announced] = await Promise.all([next(listener), next(caller)]);
  const accept = `/tcp/accept?id=${JSON.parse(announced).id}`;
  const taken = open(accept);
  expect(await next(taken)).toBe('open');
  expect(await refusal(accept)).toBe('ECONNRESET');

  // Its last words arrive although it leaves at once.
  let heard = 0;
  caller.on('message', (bytes: Buffer) => (heard += bytes.length));
  taken.send(Buffer.alloc(8_000_000));
  taken.close(1000);
  listener.close();
  await Promise.all([once(caller, 'close'), once(listener, 'close')]);
  expect(heard).toBe(8_000_000);
  expect(await refusal(`/tcp?port=${port}`)).toBe('EACCES');
  await http.close();
});
