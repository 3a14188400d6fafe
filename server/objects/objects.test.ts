import { execFileSync } from 'node:child_process';
import { readFileSync, rmSync, truncateSync } from 'node:fs';
import { join } from 'node:path';
import ffmpeg from '@ffmpeg-installer/ffmpeg';
import sharp from 'sharp';
import { asTexts } from '../../src/core/read';
import { MINUTE } from '../../src/core/time/durations';
import { buildObjectKey, signedHeaders } from '../../src/media/upload/objectStorage';
import { buildChatThumbnailUrl } from '../../src/media/upload/thumbnailUrl';
import { PASSWORD } from '../seed';
import { type Service, startService } from '../service';
import { objectsOf } from './objects';

let service: Service;
let ahead = 0;
let accessToken = '';

beforeAll(async () => {
  service = await startService({ clock: () => Date.now() + ahead });
  ({ accessToken } = await signIn());
});
afterEach(() => {
  ahead = 0;
});
afterAll(() => service.stop());

async function ask(path: string, request: RequestInit): Promise<unknown> {
  const reply = await fetch(`${service.httpUrl}/api${path}`, request);
  return ((await reply.json()) as { value: unknown }).value;
}

async function signIn() {
  const body = JSON.stringify({ phone: '13800000001', password: PASSWORD });
  const signedIn = await ask('/auth/login', { method: 'POST', body });
  return asTexts(signedIn, 'accessToken', 'refreshToken');
}

async function prepare(name: string, date = new Date(), token = accessToken) {
  const headers = { Authorization: `Bearer ${token}` };
  const value = await ask('/common/getStsToken', { headers });
  const credentials = asTexts(
    value,
    ...(['urlPrefix', 'bucket', 'accessKeyId', 'accessKeySecret', 'securityToken'] as const),
  );
  const { key, contentType } = buildObjectKey({ name, type: '' }, true);
  const signed = signedHeaders(credentials, key, contentType, date);
  return { url: credentials.urlPrefix + key, headers: signed };
}

const DRAWING = '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect/></svg>';

type Prepared = Awaited<ReturnType<typeof prepare>>;

async function put({ url, headers }: Prepared, body = '0123456789'): Promise<string> {
  const reply = await fetch(url, { method: 'PUT', headers, body });
  return /<Code>(\w+)/.exec(await reply.text())?.[1] ?? String(reply.status);
}

test('an object is written once, and read whole or in ranges from any origin', async () => {
  const upload = await prepare('a.txt');
  expect([await put(upload), await put(upload, 'forged')]).toEqual(['200', 'FileAlreadyExists']);

  const read = async (Range: string) => {
    const reply = await fetch(upload.url, { headers: { Range, Origin: 'http://127.0.0.1:1' } });
    return reply.ok ? await reply.text() : reply.status;
  };
  const ranges = ['', 'bytes=2-4', 'bytes=7-', 'bytes=-2', 'bytes=8-99', 'bytes=10-'];
  expect(await Promise.all(ranges.map(read))).toEqual([
    '0123456789',
    '234',
    '789',
    '89',
    '89',
    416,
  ]);
});

test('a PUT needs a right signature of now, by credentials that have not expired', async () => {
  const [one, other] = [await prepare('a.txt'), await prepare('b.txt')];
  expect(await put({ ...one, url: other.url })).toBe('SignatureDoesNotMatch');
  expect(await put({ ...one, headers: { ...one.headers, Authorization: '' } })).toBe(
    'AccessDenied',
  );
  expect(await put({ ...one, url: `${one.url}%2F..%2F..%2Fx` })).toBe('InvalidObjectName');
  const skewed = await prepare('a.txt', new Date(Date.now() - 20 * MINUTE));
  expect(await put(skewed)).toBe('RequestTimeTooSkewed');
  ahead = 61 * MINUTE;
  expect(await put(one)).toBe('SecurityTokenExpired');
  expect((await fetch(one.url)).status).toBe(404);
});

test('who has signed out puts nothing more', async () => {
  const { accessToken: token, refreshToken } = await signIn();
  const upload = await prepare('a.txt', new Date(), token);
  await ask('/auth/logout', { method: 'POST', body: JSON.stringify({ refreshToken }) });
  expect(await put(upload)).toBe('InvalidAccessKeyId');
  expect(await put(await prepare('a.txt'))).toBe('200');
});

test('nobody waits for what the disk has lost', async () => {
  const objects = objectsOf(service.context);
  const address = objects.put(Buffer.from('0123456789'), 'a.txt');
  const file = objects.fileAt(address) ?? '';
  truncateSync(file, 5);
  expect((await fetch(address)).status).toBe(404);
  rmSync(file);
  expect((await fetch(address)).status).toBe(404);
});

test('an uploaded page is no page', async () => {
  const upload = await prepare('trap.html');
  await put(upload, '<script>steal()</script>');
  expect(Object.fromEntries((await fetch(upload.url)).headers)).toMatchObject({
    'content-type': 'application/octet-stream',
    'content-security-policy': 'sandbox',
    'x-content-type-options': 'nosniff',
  });
});

test('thumbnails are made of pictures and videos, and of nothing else', async () => {
  const drawn = (name: string, source: string) => {
    const file = join(service.context.directory('drawn'), name);
    execFileSync(ffmpeg.path, ['-v', 'error', '-f', 'lavfi', '-i', source, file]);
    return readFileSync(file);
  };
  const thumbnailOf = async (name: string, bytes: Uint8Array) => {
    const url = objectsOf(service.context).put(bytes, name);
    const reply = await fetch(buildChatThumbnailUrl(url, '', name) ?? '');
    if (!reply.ok) return reply.status;
    const { width, height } = await sharp(Buffer.from(await reply.arrayBuffer())).metadata();
    return `${width}×${height}`;
  };
  const still = 'testsrc=size=960x600:rate=1:duration=1';
  expect(await thumbnailOf('a.png', drawn('a.png', still))).toBe('480×300');
  expect(await thumbnailOf('a.bmp', drawn('a.bmp', still))).toBe('480×300');
  const short = drawn('a.mp4', 'testsrc=size=640x360:duration=0.4');
  expect(await thumbnailOf('a.mp4', short)).toBe('480×270');
  expect(await thumbnailOf('a.jpg', Buffer.from('no picture'))).toBe(400);
  // A drawing is carried out like a program, which may run for minutes.
  expect(await thumbnailOf('a.png', Buffer.from(DRAWING))).toBe(400);
});
