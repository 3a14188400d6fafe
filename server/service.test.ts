import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { existsSync, mkdirSync, mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { WebSocket } from 'ws';
import { openDatabase } from './records/database';
import { type Service, startService } from './service';

let folder: string;
let service: Service;

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'service-'));
  writeFileSync(join(folder, 'index.html'), '<head></head><script src="/app.js"></script>');
  const hashed = 'index-0123456789abcdef0123456789abcdef.js';
  writeFileSync(join(folder, hashed), 'start()');
  service = await startService({ webRoot: folder, databaseFile: join(folder, 'data') });
});
afterEach(async () => {
  await service.stop();
  rmSync(folder, { recursive: true });
});

const fetchFrom = (path: string, init?: RequestInit) => fetch(service.httpUrl + path, init);
const post = (path: string, body: unknown) =>
  fetchFrom(path, { method: 'POST', body: JSON.stringify(body) });

async function signIn(registerId?: string) {
  const person = { phone: '13800000001', password: 'demo1234', registerId };
  return (await (await post('/api/auth/login', person)).json()).value;
}

test('sessions and rising ids survive a restart', async () => {
  const { refreshToken } = await signIn();
  const id = service.context.nextId();
  await service.stop();

  service = await startService({ databaseFile: join(folder, 'data'), clock: () => 0 });

  const renewed = await (await post('/api/auth/refresh', { refreshToken })).json();
  expect(renewed.code).toBe('000000');
  const next = service.context.nextId();
  expect(next).toHaveLength(19);
  expect(BigInt(next)).toBeGreaterThan(BigInt(id));
});

test('what was arriving when the service crashed is removed by the next one', async () => {
  await service.stop();
  const id = randomUUID();
  const object = join(folder, 'data-files/objects', `2025-03-01_${'a'.repeat(32)}.mp4`);
  const [body, present, foreign] = [id, randomUUID(), randomUUID()].map(it =>
    join(tmpdir(), `body-${it}`),
  );
  const files = [object, `${object}.${id}`, `${body}`, `${present}`];
  for (const file of files) writeFileSync(file, 'half');
  // Stands for what belongs to another user of the machine: neither can be removed.
  mkdirSync(`${foreign}`);
  for (const old of [body, foreign]) utimesSync(`${old}`, 0, 0);

  service = await startService({ databaseFile: join(folder, 'data') });
  expect(files.map(existsSync)).toEqual([true, false, false, true]);
  rmSync(`${present}`);
  rmSync(`${foreign}`, { recursive: true });
});

test('a port in use stops the start and leaves nothing open; a file in use is not opened', async () => {
  const httpPorts = [Number(new URL(service.httpUrl).port)];
  await expect(startService({ httpPorts })).rejects.toMatchObject({ code: 'EADDRINUSE' });
  expect(() => openDatabase(join(folder, 'data'))).toThrow('locked');
});

test('the first page carries the settings; files are kept for ever or asked for again', async () => {
  const page = await fetchFrom('/chat/123');
  const script = /__SETTINGS__=(.*?)<\/script>/.exec(await page.text())?.[1];

  expect(JSON.parse(script ?? '')).toEqual(service.settings);
  expect(service.settings).toMatchObject({ baseURL: service.httpUrl, tcpPort: service.imPort });
  expect(page.headers.get('Cache-Control')).toBe('no-cache');

  const file = await fetchFrom('/index-0123456789abcdef0123456789abcdef.js');
  expect(file.headers.get('Content-Type')).toMatch('javascript');
  expect(file.headers.get('Cache-Control')).toMatch('immutable');
  expect((await fetchFrom('/index-gone.js')).status).toBe(404);
  expect((await fetchFrom('/api/unknown')).status).toBe(401);
});

test('a notification reaches the phone on which the user is signed in, until signing out', async () => {
  const socket = new WebSocket(`${service.httpUrl.replace('http', 'ws')}/push`);
  const messages: Record<string, unknown>[] = [];
  socket.on('message', text => messages.push(JSON.parse(String(text))));
  await once(socket, 'message');
  const registerId = String(messages[0]?.registrationId);
  const user = service.context.accounts.byPhone('13800000001')?.id ?? '';
  const notify = (title: string) =>
    service.context.push.notify(user, { title, content: '你好', extras: { type: 'chat' } });

  notify('before');
  const { refreshToken } = await signIn(registerId);
  notify('signed in');
  await post('/api/auth/logout', { refreshToken, registerId });
  notify('after');
  await signIn(registerId);
  // A sign-out that arrives late says nothing about who has the phone now.
  await post('/api/auth/logout', { refreshToken, registerId });
  notify('again');
  await once(socket, 'message');
  // Anybody may open a socket: that alone leaves nothing behind.
  await once(new WebSocket(socket.url), 'message');
  const kept = service.context.database.prepare('SELECT count(*) AS phones FROM push_phones').get();

  expect(kept).toEqual({ phones: 1 });
  expect(messages.slice(1)).toEqual([
    { notification: expect.objectContaining({ title: 'signed in', extras: { type: 'chat' } }) },
    { notification: expect.objectContaining({ title: 'again' }) },
  ]);
});

test.each<[string, string, number[] | 'reset' | undefined]>([
  ['an address that is none', '//', undefined],
  ['a malformed frame', '/push', [0xff, 0]],
  ['a message of 16 MB', '/push', [0x81, 0xff, 0, 0, 0, 0, 1, 0, 0, 0]],
  ['a reset while it is refused', '/nowhere', 'reset'],
])('a WebSocket with %s ends only itself', async (_, path, misdeed) => {
  const { host, hostname, port } = new URL(service.httpUrl);
  const socket = connect({ host: hostname, port: Number(port), allowHalfOpen: true }).resume();
  socket.write(
    `GET ${path} HTTP/1.1\r\nHost: ${host}\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n` +
      `Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: ${btoa('sixteen letters.')}\r\n\r\n`,
  );
  if (misdeed) await once(socket, 'data');
  if (typeof misdeed === 'object') socket.write(Uint8Array.from(misdeed));
  if (misdeed === 'reset') socket.resetAndDestroy();
  await once(socket, misdeed === 'reset' ? 'close' : 'end');
  socket.destroy();

  expect((await fetchFrom('/settings.json')).status).toBe(200);
});

test.each([
  ['too large', 'a'.repeat(2_000_000)],
  ['too large, which it doesn’t say', new Blob(['a'.repeat(2_000_000)]).stream()],
  ['too deep', `{"phone":${'['.repeat(9000)}${']'.repeat(9000)}}`],
  ['of too many parts', JSON.stringify({ phone: Array(9000).fill(1) })],
  ['with too long a text', JSON.stringify({ phone: '1'.repeat(30_000) })],
])('a body that is %s is refused in words, and the next request answered', async (_, body) => {
  const request = { method: 'POST', body, duplex: 'half' };
  const reply = await fetchFrom('/api/auth/login', request);
  expect(await reply.json()).toMatchObject({ code: '000413', message: '提交的内容过长' });
  expect((await fetchFrom('/settings.json')).status).toBe(200);
});

test('faults are thrown from outside, for a number of requests', async () => {
  const fault = { path: '/api/auth/captcha/v2', status: 503, body: { code: '1' }, times: 1 };
  await post('/test/faults', fault);
  const status = async () => (await fetchFrom('/api/auth/captcha/v2')).status;
  expect([await status(), await status()]).toEqual([503, 200]);
});

test('error reports are kept without secrets', async () => {
  const message = 'sign-in failed: token=abc "password: hunter2" for 13800000001';
  await post('/api/client-log', { app: 'mobile', message });
  const reports = await (await fetchFrom('/test/client-log')).json();
  expect(reports).toEqual([
    expect.objectContaining({
      message: 'sign-in failed: token=*** "password:***" for 138****0001',
    }),
  ]);
});
