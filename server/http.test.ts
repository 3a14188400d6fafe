import { once } from 'node:events';
import { request } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { Hono } from 'hono';
import { WebSocket } from 'ws';
import { createHttpServer } from './http';

test('what a socket’s listener throws ends that socket and no other', async () => {
  const log = jest.fn();
  const http = createHttpServer(
    new Hono(),
    {
      '/echo': socket => socket.on('message', text => socket.send(String(text))),
      '/broken': socket => socket.on('message', () => JSON.parse('{')),
      '/refused': () => JSON.parse('{'),
    },
    undefined,
    log,
  );
  const address = (await http.listen(0, '127.0.0.1')).replace('http', 'ws');
  const open = async (path: string) => {
    const socket = new WebSocket(address + path);
    await once(socket, 'open');
    return socket;
  };
  const [echo, broken, refused] = [await open('/echo'), await open('/broken'), open('/refused')];
  broken.send('a');
  await Promise.all([once(broken, 'close'), refused.then(socket => once(socket, 'close'))]);
  echo.send('still here');
  const [answer] = await once(echo, 'message');
  expect(String(answer)).toBe('still here');
  expect(log).toHaveBeenCalledTimes(2);
  await http.close();
});

test('a body that never ends is given up; a slow answer is not', async () => {
  const app = new Hono();
  app.post('/', async ({ req, text }) => {
    const body = await req.text();
    await wait(300);
    return text(body);
  });
  app.onError((_, { text }) => text('', 500));
  const http = createHttpServer(app, {}, undefined, () => {}, 100);
  const address = await http.listen(0, '127.0.0.1');
  const endless = request(address, { method: 'POST' });
  endless.write('a');
  const [given] = await once(endless, 'error').catch(error => [error]);
  expect(given).toMatchObject({ code: 'ECONNRESET' });
  const reply = await fetch(address, { method: 'POST', body: 'whole' });
  expect(await reply.text()).toBe('whole');
  await http.close();
});
