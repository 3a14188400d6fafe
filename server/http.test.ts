import { once } from 'node:events';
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
