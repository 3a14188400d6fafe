/** Two phones with a database each, over loopback. */
import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { type AddressInfo, connect, createServer } from 'node:net';
import { join } from 'node:path';
import { seeded } from '../../test/simulation';
import type { NewMessage } from '../storage';
import { addressIn, toBatches } from './history/collector';
import type { MigrationOverview, MigrationResult } from './reports';
import { cutFrames, encodePacket, type MigrationPacket } from './wire/frames';
import { PacketType } from './wire/packets';

jest.mock('expo-network', () => ({ getIpAddressAsync: async () => '127.0.0.1' }));

const [OWN, FRIEND, GROUP] = ['1000000000000000001', '1000000000000000002', '9000000000000000007'];
const CHAT = `${OWN}-${FRIEND}`;
const PICTURE = 'https://files.example/../../picture.png';
const BYTES = Uint8Array.from(randomBytes(49_152 * 2 + 1));
const FOLDER = process.env.SQLITE_TEST_FOLDER ?? '';

const identify = async () => ({ userId: OWN, token: '' });

let phones = 0;
async function newPhone() {
  jest.resetModules();
  process.env.SQLITE_TEST_FOLDER = join(FOLDER, `migration-${process.pid}-${++phones}`);
  const storage = await import('../storage');
  const { files } = await import('../platform/storage/files');
  const { STAGING_DIRECTORY } = await import('../storage/fileCache/cacheTree');
  const { MigrationCoordinator } = await import('./coordinator');
  const { syncEmitter } = await import('../core/events');
  await storage.sqliteService.init();
  await storage.syncDAO.ensureCursorOwner(OWN);
  await files.makeDirectory(STAGING_DIRECTORY);
  // The double knows no disk.
  jest.spyOn(files, 'freeSpace').mockResolvedValue(1e9);

  function attempt(onOverview: (overview: MigrationOverview) => void = () => {}) {
    const ending = Promise.withResolvers<MigrationResult | string>();
    const coordinator = new MigrationCoordinator(OWN, {
      onProgress: () => {},
      onHandshakeReceived: onOverview,
      onComplete: ending.resolve,
      onError: (code, message) => ending.resolve(`${code}: ${message}`),
    });
    return { coordinator, ending: ending.promise };
  }

  async function history() {
    const sessions = await storage.sessionDAO.getSessionsByUserId(OWN);
    const messages = [
      ...(await storage.messageDAO.getMessagesByCombineId(CHAT, 1, 9999)),
      ...(await storage.messageDAO.getMessagesByGroupId(GROUP, 1, 9999)),
    ];
    const path = (await storage.fileCacheDAO.getByUrl(PICTURE))?.local_path;
    return {
      sessions: sessions.map(({ id, ...session }) => session),
      messages: messages.map(({ id, ...message }) => message),
      picture: path && (await files.readBase64(path)),
    };
  }
  const staged = () => files.list(STAGING_DIRECTORY);
  return { ...storage, files, syncEmitter, attempt, history, staged };
}
type Phone = Awaited<ReturnType<typeof newPhone>>;

const message = (n: number, changes?: Partial<NewMessage>): NewMessage => ({
  finger_print: `message-${n}`,
  msg_from: FRIEND,
  msg_to: `${OWN}-4`,
  combine_id: CHAT,
  msg_seq: String(1_700_000_000_000_000_000n + BigInt(n)),
  msg_type: 0,
  msg_content: `你好 ${n}`,
  send_time: `2025-01-0${1 + Math.floor(n / 300)} 09:00:00`,
  local_status: 1,
  ...changes,
});

async function oldPhone(): Promise<Phone> {
  const phone = await newPhone();
  const session = { user_id: OWN, nickname: '名字', content: '旧手机' };
  await phone.sessionDAO.batchInsertOrUpdate([
    { ...session, id: '1', friend_id: FRIEND, updated_at: '2025-03-01T00:00:00.000Z' },
    { ...session, id: '2', group_id: GROUP, updated_at: '2025-02-01T00:00:00.000Z' },
    { ...session, id: '3', friend_id: '5', updated_at: '2025-01-01T00:00:00.000Z' },
  ]);
  await phone.messageDAO.batchInsert([
    ...Array.from({ length: 1100 }, (_, n) => message(n)),
    message(1100, { msg_type: 2, msg_content: JSON.stringify({ fileUrl: PICTURE }) }),
    message(1101, { group_id: GROUP, combine_id: null, msg_to: '' }),
    message(1102, { msg_from: OWN, msg_to: FRIEND, local_status: 3, seq_local: 1 }),
  ]);
  const path = `${phone.files.documentDirectory}/picture`;
  await phone.files.writeBytes(path, BYTES);
  await phone.fileCacheDAO.insert({
    url: PICTURE,
    file_type: 0,
    local_path: path,
    download_status: 2,
  });
  return phone;
}

/** What becomes of the source's packets on the way: nothing is passed on from a null. */
type Road = (packet: MigrationPacket) => MigrationPacket | null;

async function move(
  from: Phone,
  to: Phone,
  { road = (packet => packet) as Road, withFiles = true, cutAfterBytes = Infinity } = {},
) {
  let bytes = 0;
  const source = from.attempt();
  const code = JSON.parse((await source.coordinator.startAsSource(identify)).qrContent);
  const between = createServer({ noDelay: true }, near => {
    const far = connect({ port: code.port, host: code.ip, noDelay: true });
    near.on('error', () => {}).pipe(far);
    const onPacket = (sent: MigrationPacket) => {
      const packet = road(sent);
      if (!packet || far.destroyed) return void far.destroy();
      const frame = encodePacket(packet.type, packet.seq, packet.payload);
      near.write(frame.subarray(0, cutAfterBytes - bytes));
      bytes += frame.length;
      if (bytes > cutAfterBytes) far.destroy();
    };
    far.on('data', cutFrames({ isTrusted: () => true, onPacket, onError() {}, onTooLong() {} }));
    far.on('error', () => {}).on('close', () => near.end());
  }).listen(0, '127.0.0.1');
  await once(between, 'listening');

  let overview: MigrationOverview | undefined;
  const target = to.attempt(shown => {
    overview = shown;
    target.coordinator.confirmImport(withFiles);
    target.coordinator.confirmImport(withFiles);
  });
  const { port } = between.address() as AddressInfo;
  target.coordinator.startAsTarget(JSON.stringify({ ...code, port }));
  const [sent, received] = await Promise.all([source.ending, target.ending]);
  await Promise.all([source.coordinator.cancel(), target.coordinator.cancel()]);
  between.close();
  return { overview, sent, received, bytes };
}

let old: Phone;
beforeAll(async () => {
  for (const level of ['debug', 'warn'] as const)
    jest.spyOn(console, level).mockImplementation(() => {});
  old = await oldPhone();
});
afterAll(() => {
  process.env.SQLITE_TEST_FOLDER = FOLDER;
});

test('a code that nobody has scanned says when it has expired', async () => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate'] });
  const { coordinator, ending } = old.attempt();
  await coordinator.startAsSource(async () => ({ userId: OWN, token: '' }));
  await jest.advanceTimersByTimeAsync(120_000);
  jest.useRealTimers();
  expect(await ending).toBe('TOKEN_EXPIRED: Token expired');
});

test('a history arrives as it was, with its files when they are wanted, and only once', async () => {
  const phone = await newPhone();
  const announced = jest.fn();
  phone.syncEmitter.on('sessionsChanged', announced);

  const first = await move(old, phone, { withFiles: false });
  expect(first.overview).toMatchObject({
    sessionCount: 3,
    messageCount: 1103,
    fileTotalSize: BYTES.length,
  });
  expect(first.received).toMatchObject({ newMessages: 1103, totalFiles: 0 });
  expect(first.sent).toEqual(first.received);
  expect(announced).toHaveBeenCalledTimes(1);
  expect(await phone.sqliteService.getDatabase().all('SELECT * FROM history_gap')).toHaveLength(3);

  const second = await move(old, phone);
  expect(second.received).toMatchObject({ newMessages: 0, skippedMessages: 1103, successFiles: 1 });
  expect(await phone.history()).toEqual(await old.history());
  expect((await phone.fileCacheDAO.getByUrl(PICTURE))?.local_path).toMatch(
    /VeyAppCache\/images\/\d+_\w+\.png$/,
  );
  expect((await move(old, phone)).received).toMatchObject({ skippedFiles: 1, discardedFiles: 0 });
});

test('cut at any packet, both phones say so, and the next attempt makes it whole', async () => {
  const phone = await newPhone();
  // Among the batches, at the file's start, between its chunks, at its end, and after it.
  for (const cutAt of [1, 5, 14, 16, 18, 19]) {
    const { sent, received } = await move(old, phone, {
      road: packet => (packet.seq < cutAt ? packet : null),
    });
    expect(received).toBe('CONNECTION_LOST: Connection lost');
    expect(sent).toMatch(/^(TRANSFER|SERVER)_ERROR/);
    expect(await phone.staged()).toEqual([]);
    expect((await phone.fileCacheDAO.getByUrl(PICTURE))?.download_status).not.toBe(1);
  }
  await move(old, phone);
  expect(await phone.history()).toEqual(await old.history());
});

test.each([1, 2])(
  'cut within packets, it never doubles or spoils anything (seed %i)',
  async seed => {
    const random = seeded(seed);
    const whole = await old.history();
    const { bytes } = await move(old, await newPhone());
    const phone = await newPhone();
    // Each gets further than the one before. The file's end is left for the last attempt.
    const places = Array.from({ length: 6 }, () => Math.floor(random() * bytes * 0.99));
    for (const cutAfterBytes of places.sort((one, other) => one - other)) {
      expect((await move(old, phone, { cutAfterBytes })).received).toMatch(/^CONNECTION_/);
      const { messages, picture } = await phone.history();
      expect(messages).toEqual(whole.messages.slice(0, messages.length));
      expect(picture).toBeFalsy();
      expect(await phone.staged()).toEqual([]);
    }
    await move(old, phone);
    expect(await phone.history()).toEqual(whole);
  },
);

test('what the target has deleted, hidden or received later stays so', async () => {
  const phone = await newPhone();
  const session = { user_id: OWN, content: '新手机', unread_num: 2 };
  await phone.sessionDAO.batchInsertOrUpdate([
    { ...session, id: '1', friend_id: FRIEND, updated_at: '2025-06-01T00:00:00.000Z' },
    { ...session, id: GROUP, group_id: GROUP, status: 0, updated_at: '2024-06-01T00:00:00.000Z' },
  ]);
  await phone.messageDAO.deleteLocally(['message-3']);

  expect((await move(old, phone)).received).toMatchObject({
    newMessages: 1102,
    skippedMessages: 1,
  });
  expect(await phone.sessionDAO.getSessionById('1')).toMatchObject(session);
  expect(await phone.sessionDAO.getSessionById(GROUP)).toMatchObject({
    status: 0,
    content: '旧手机',
  });
});

const changing =
  (type: PacketType, change: (payload: never) => unknown): Road =>
  packet =>
    packet.type === type ? { ...packet, payload: change(packet.payload as never) } : packet;
const withRow = (changes: object) =>
  changing(PacketType.MESSAGE_BATCH, ([first, ...rest]: object[]) =>
    rest.length === 99 ? [first, ...rest] : [{ ...first, ...changes }, ...rest],
  );

test.each<[string, Road, string | object]>([
  [
    'a damaged chunk',
    changing(PacketType.FILE_CHUNK, () => ({ data: 'AAAA' })),
    { discardedFiles: 1, successFiles: 0 },
  ],
  [
    'a checksum that is a path',
    changing(PacketType.FILE_START, (meta: object) => ({ ...meta, md5: '../x' })),
    { discardedFiles: 1 },
  ],
  ['a row without fingerprint', withRow({ finger_print: null }), { failedMessages: 2 }],
  ['a sequence that is no number', withRow({ msg_seq: 'zzz' }), { failedMessages: 2 }],
  [
    'an unsent file',
    withRow({ msg_from: OWN, local_status: 3, msg_type: 7, msg_content: '/Veyapp.db' }),
    { failedMessages: 2 },
  ],
  [
    'a row of another conversation',
    withRow({ group_id: '1' }),
    'HANDLE_ERROR: MIGRATION_ACCOUNT_MISMATCH',
  ],
  [
    'another version',
    changing(PacketType.HANDSHAKE_ACK, () => ({ protocolVersion: 3 })),
    'HANDLE_ERROR: PROTOCOL_UNSUPPORTED',
  ],
])('%s is not taken, and the person learns of it', async (_, road, expected) => {
  const phone = await newPhone();
  const { received } = await move(old, phone, { road });
  expect(received).toEqual(
    typeof expected === 'string' ? expected : expect.objectContaining(expected),
  );
  expect(await phone.staged()).toEqual([]);
});

test.each([{ msg_from: OWN }, { msg_from: `${OWN}-2`, msg_seq: '1577836800000' }])(
  'what was sent before there was a status, as %j, arrives as sent',
  async sent => {
    const phone = await newPhone();
    const road = withRow({ ...sent, local_status: 0, seq_local: undefined });
    await move(old, phone, { road, withFiles: false });
    const { messages } = await phone.history();
    expect(messages.filter(({ local_status }) => local_status === 1)).toHaveLength(1102);
  },
);

test('a file that the person has not asked for is not taken', async () => {
  const phone = await newPhone();
  const payload = { url: PICTURE, fileType: 0, size: 0, md5: '' };
  const road: Road = packet =>
    packet.type === PacketType.SESSION_END
      ? { ...packet, type: PacketType.FILE_START, payload }
      : packet;
  const { received } = await move(old, phone, { road, withFiles: false });
  expect(received).toBe('HANDLE_ERROR: MIGRATION_FILE_UNWANTED');
  expect(await phone.fileCacheDAO.getByUrl(PICTURE)).toBeNull();
});

const completingEarly: Road = packet =>
  packet.type === PacketType.SESSION_END ? { ...packet, type: PacketType.COMPLETE } : packet;

test.each([undefined, completingEarly])(
  'messages that can’t be written are a failure on both phones (%#)',
  async road => {
    const phone = await newPhone();
    jest.spyOn(console, 'error').mockImplementation(() => {});
    await phone.sqliteService
      .getDatabase()
      .run(
        "CREATE TRIGGER no_room BEFORE INSERT ON im_message_send BEGIN SELECT RAISE(ABORT, 'disk full'); END",
      );
    const { sent, received } = await move(old, phone, { road, withFiles: false });
    expect(received).toMatch(/^HANDLE_ERROR: .*disk full/);
    expect(sent).toMatch(/^(TRANSFER|SERVER)_ERROR/);
  },
);

test('a port that is taken does not keep the source from starting', async () => {
  const taken = old.attempt().coordinator;
  const portOf = async (source: typeof taken) =>
    JSON.parse((await source.startAsSource(identify)).qrContent).port;
  const port = await portOf(taken);
  jest.spyOn(Math, 'random').mockReturnValueOnce((port - 49_152) / 16_384);
  const { coordinator } = old.attempt();
  expect(await portOf(coordinator)).not.toBe(port);
  await Promise.all([taken.cancel(), coordinator.cancel()]);
});

test('the target hears that the source has cancelled', async () => {
  const source = old.attempt();
  const target = (await newPhone()).attempt(() => source.coordinator.cancel());
  target.coordinator.startAsTarget((await source.coordinator.startAsSource(identify)).qrContent);
  expect(await target.ending).toBe('USER_CANCELLED: User cancelled');
});

test('who answers when the source no longer listens is told so', async () => {
  const source = old.attempt();
  const target = (await newPhone()).attempt(() => {
    jest.spyOn(Date, 'now').mockReturnValueOnce(Date.now() + 121_000);
    target.coordinator.confirmImport(true);
  });
  target.coordinator.startAsTarget((await source.coordinator.startAsSource(identify)).qrContent);
  expect(await target.ending).toBe('CONNECTION_LOST: Connection lost');
  await source.coordinator.cancel();
});

test('a batch ends at 100 rows or half a mebibyte', () => {
  const large = '字'.repeat(100_000);
  const rows = [...Array(101).fill('a'), large, large, large.repeat(2), 'a'];
  expect(toBatches(rows).map(batch => batch.length)).toEqual([100, 2, 1, 1, 1]);
});

test.each([
  ['{"url":"https://files.example//a.png"}', 'https://files.example/a.png'],
  ['{"url":"https://files.example/a.png"}__MSG_EXT__{"width":1}', 'https://files.example/a.png'],
  ['{"fileUrl":"https://files.example/a.png"}', 'https://files.example/a.png'],
  ['https://files.example/a.png', undefined],
])('the file of %s is looked for where the chat has cached it', (content, address) => {
  expect(addressIn(content)).toBe(address);
});
