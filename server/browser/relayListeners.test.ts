import { once } from 'node:events';
import { WebSocket } from 'ws';
import { openOffice } from '../testing/office';

test('a page reaches another while that listens; a connection is taken once', async () => {
  const { service, ids, token } = await openOffice();
  const origin = service.httpUrl;
  const open = (path: string) => new WebSocket(origin.replace('http', 'ws') + path, { origin });
  const next = async (socket: WebSocket) => String((await once(socket, 'message'))[0]);
  const refusal = async (path: string) => String((await once(open(path), 'close'))[1]);

  const listener = open(`/tcp/listen?userId=${ids[0]}&token=${await token(ids[0])}`);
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
  for (let count = 0; count < 8; count++) taken.send(Buffer.alloc(1_000_000));
  taken.close(1000);
  listener.close();
  await Promise.all([once(caller, 'close'), once(listener, 'close')]);
  expect(heard).toBe(8_000_000);
  expect(await refusal(`/tcp?port=${port}`)).toBe('EACCES');

  // Whoever takes as many as they can, takes them from nobody else.
  const listen = async (id: string) => `/tcp/listen?userId=${id}&token=${await token(id)}`;
  const greedy = await listen(ids[0]);
  for (let count = 0; count < 4; count++) await next(open(greedy));
  expect(await refusal(greedy)).toBe('EMFILE');
  expect(await next(open(await listen(ids[1])))).toMatch('port');
  await service.stop();
});
