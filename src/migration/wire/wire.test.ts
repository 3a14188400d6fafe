import { once } from 'node:events';
import { connect, type Socket } from 'node:net';
import { crc32 } from 'node:zlib';
import * as tcp from '../../platform/network/tcp';
import { Answers } from '../answers';
import { computeFileHash } from './checksum';
import { MigrationClient } from './client';
import { cutFrames, encodePacket, type MigrationPacket } from './frames';
import { PacketType } from './packets';
import { buildQRPayload, generateToken, readQRPayload } from './pairing';
import { MigrationServer } from './server';

jest.mock('expo-network', () => ({ getIpAddressAsync: async () => '0.0.0.0' }));
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

const reader = (heard: (what: MigrationPacket | string) => void) =>
  cutFrames({
    isTrusted: () => false,
    onPacket: heard,
    onError: () => heard('unreadable'),
    onTooLong: () => heard('too long'),
  });

test('a frame counts bytes, and is read once however the stream is cut', () => {
  const frame = encodePacket(PacketType.ACK, 258, '你');
  expect(Buffer.from(frame).toString('hex')).toBe('0000000a400000010222e4bda022');
  const stream = Buffer.concat([
    frame,
    Buffer.from('00000000' + '0000000640000000007b', 'hex'),
    encodePacket(PacketType.HEARTBEAT, 0),
    Buffer.from('00010001', 'hex'),
    frame,
  ]);
  for (const size of [1, 3, 14, stream.length]) {
    const heard: unknown[] = [];
    const read = reader(what => heard.push(what));
    for (let at = 0; at < stream.length; at += size) read(stream.subarray(at, at + size));
    expect(heard).toEqual([
      { type: 64, seq: 258, payload: '你' },
      'unreadable',
      'unreadable',
      { type: 96, seq: 0, payload: null },
      'too long',
    ]);
  }
});

test('the checksum is zlib’s, also when taken in pieces', () => {
  expect(computeFileHash('')).toBe('00000000');
  const text = Buffer.from('你好，这是一个文件!').toString('base64');
  for (const cut of [0, 3, 16, 21]) {
    expect(computeFileHash(text.slice(cut), computeFileHash(text.slice(0, cut)))).toBe(
      crc32(text).toString(16).padStart(8, '0'),
    );
  }
});

const code = (changes: object) =>
  JSON.stringify({ ...buildQRPayload('10.0.0.2', 50000, generateToken(), '', '7'), ...changes });

test.each([
  ['https://example.com', 'INVALID_QR'],
  ['null', 'PROTOCOL_UNSUPPORTED'],
  [code({ protocolVersion: '2' }), 'PROTOCOL_UNSUPPORTED'],
  [code({ sourceAccountId: '8' }), 'ACCOUNT_MISMATCH'],
  [code({ port: 70000 }), 'INVALID_QR'],
])('a code that leads nowhere is refused (%#)', (text, refusal) => {
  expect(readQRPayload(text, '7')).toMatchObject({ code: refusal });
});

test('a late answer about a file answers no other packet', async () => {
  jest.useFakeTimers();
  const answers = new Answers();
  const hear = (payload: object, type = PacketType.ACK) => answers.hear({ type, seq: 0, payload });
  const first = answers.next('a');
  jest.advanceTimersByTime(120_000);
  await expect(first).rejects.toThrow('Timeout waiting for packet ACK');

  const second = answers.next('b');
  hear({ url: 'a', status: 'ok' });
  hear({ url: 'b' }, PacketType.FILE_SKIP);
  expect(await second).toMatchObject({ isRefusal: true });
  const third = answers.next();
  hear({ url: 'a', status: 'ok' });
  hear({ sessionId: 1 });
  expect((await third).fields).toEqual({ sessionId: 1 });
});

describe('the source’s door', () => {
  let server: MigrationServer;
  let port: number;
  let events: string[];

  beforeEach(async () => {
    jest.spyOn(console, 'warn').mockImplementation(() => {});
    server = new MigrationServer('7');
    ({ port } = await server.start(0, jest.fn()));
    server.setToken('RIGHT1');
    events = [];
    for (const name of ['connected', 'packet', 'error', 'disconnected'] as const) {
      server.on(name, () => events.push(name));
    }
    server.on('connected', () => server.send(PacketType.HANDSHAKE_ACK, 0, { reason: 'welcome' }));
  });
  afterEach(() => server.stop());

  const visit = () => connect(port, '127.0.0.1').on('error', () => {});
  const closed = (socket: Socket) => new Promise(resolve => socket.resume().on('close', resolve));
  async function knock(socket: Socket, changes: object = {}): Promise<string> {
    const request = { token: 'RIGHT1', protocolVersion: 2, targetAccountId: '7', ...changes };
    socket.write(encodePacket(PacketType.HANDSHAKE_REQ, 0, request));
    const [frame] = await once(socket, 'data');
    return JSON.parse(frame.subarray(9)).reason;
  }
  const later = (milliseconds: number) => {
    const time = Date.now() + milliseconds;
    jest.spyOn(Date, 'now').mockReturnValue(time);
  };

  test('five wrong tokens lock an address for a while, and a token grows old', async () => {
    const first = visit();
    expect(await knock(first, { protocolVersion: '2' })).toBe('PROTOCOL_UNSUPPORTED');
    expect(await knock(first, { targetAccountId: '8' })).toBe('ACCOUNT_MISMATCH');
    for (let n = 0; n < 4; n += 1) await knock(first, { token: 'right1' });
    const second = visit();
    expect(await knock(second, { token: '' })).toBe('Token mismatch');
    expect(await knock(second)).toBe('Too many attempts');
    await closed(second);
    later(120_001);
    expect(await knock(visit())).toBe('Token expired');
    expect(events).toEqual([]);
  });

  test('the one who was let in gives up on a source that has fallen silent', async () => {
    jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'setInterval', 'clearInterval'] });
    const client = new MigrationClient();
    const onDisconnected = jest.fn();
    client.on('disconnected', onDisconnected);
    client.on('connected', () => client.sendHandshake('RIGHT1', '7'));
    client.connect('127.0.0.1', port);
    jest.advanceTimersByTime(100_000);
    await new Promise(resolve => client.on('packet', resolve));
    jest.advanceTimersByTime(100_000);
    expect(onDisconnected).not.toHaveBeenCalled();
    jest.advanceTimersByTime(20_000);
    expect(onDisconnected).toHaveBeenCalledTimes(1);
  });

  test('an iPhone gets in once the person has allowed it the network', async () => {
    jest.spyOn(tcp, 'connectTcp').mockImplementationOnce((_, { onError }) => {
      setImmediate(onError, new Error('No route to host'));
      return { write() {}, destroy() {} };
    });
    const client = new MigrationClient();
    const onError = jest.fn();
    client.on('error', onError);
    client.connect('127.0.0.1', port);
    await new Promise<void>(resolve => client.on('connected', resolve));
    expect(onError).not.toHaveBeenCalled();
    client.disconnect();
  });

  test('strangers are not heard, and do not disturb the one who was let in', async () => {
    const stranger = visit();
    stranger.write(encodePacket(PacketType.ACK, 0, {}));
    stranger.write(encodePacket(PacketType.ACK, 0, 'x'.repeat(70_000)));
    await closed(stranger);

    const target = visit();
    expect(await knock(target)).toBe('welcome');
    await closed(visit());
    target.write(encodePacket(PacketType.ACK, 0, 'x'.repeat(70_000)));
    expect(await knock(target)).toBe('No token set');
    expect(events).toEqual(['connected', 'packet']);
  });
});
