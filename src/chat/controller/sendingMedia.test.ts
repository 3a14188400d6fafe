import { waitFor } from '@testing-library/react-native';
import { beforeUpdate } from '../../../test/doubles/iPhoneFolder';
import { Line } from '../../media/upload/line';
import '../../../test/doubles/transfers';
import { startPhone } from '../../../test/phone';
import { clearLocalAuth } from '../../auth/signOut';
import { Emitter } from '../../core/async/emitter';
import { StorageUtils } from '../../core/device/keyValue';
import { RefusedError } from '../../core/errors';
import { readMergeForwardItems } from '../../core/messages/cards';
import { parseFileContent } from '../../core/messages/content';
import { CHAT_FILE_EXPIRY_MS, isChatFileExpired } from '../../media/expiry';
import { buildObjectKey } from '../../media/upload/objectStorage';
import type { OutgoingMedia } from '../../media/upload/sendMedia';
import { showAlert } from '../../platform/dialogs/alert';
import { files } from '../../platform/storage/files';
import { MessageLocalStatus, messageDAO } from '../../storage';
import { messageOfItem } from '../forward/mergeRecord';

jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
const mockNetwork = new Emitter<{ change: [{ isConnected: boolean }] }>();
jest.mock('../../platform/network/reachability', () => ({
  reachability: { subscribe: (listener: () => void) => mockNetwork.on('change', listener) },
}));
jest.mock('../../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));
jest.mock('../../platform/dialogs/alert', () => ({
  showAlert: jest.fn((_title, _text, buttons) => buttons?.[0].onPress()),
}));

let phone: Awaited<ReturnType<typeof startPhone>>;
let ahead = 0;

beforeAll(async () => {
  phone = await startPhone({ seed: 'people and conversations', clock: () => Date.now() + ahead });
  for (const level of ['error', 'warn', 'debug'] as const)
    jest.spyOn(console, level).mockReturnValue();
});
afterEach(() => {
  ahead = 0;
  phone.service.faults.clear();
  jest.mocked(showAlert).mockClear();
});
afterAll(() => phone.stop());

async function send(fingerprint: string, text = '季度报告', more?: Partial<OutgoingMedia>) {
  const { sendMediaMessage } = await import('../../media/upload/sendMedia');
  const localFile = `${files.cacheDirectory}/${fingerprint}`;
  await files.writeText(localFile, text);
  const extra = { fileName: '报告.c#', fileSize: 12 };
  const peer = { id: phone.friend, isGroup: false };
  return sendMediaMessage(peer, { localFile, kind: 'file', extra, fingerprint, ...more });
}

const statusOf = async (fingerprint: string) =>
  (await messageDAO.getMessageByFingerprint(fingerprint))?.local_status;
const atFriend = (fingerprint: string) =>
  phone.service.context.im.message(phone.friend, fingerprint);
const untilSent = (fingerprint: string) =>
  waitFor(async () => expect(await statusOf(fingerprint)).toBe(MessageLocalStatus.COMPLETED));

test.each([
  ['IMG_1.JPEG', 'image/jpeg', '.jpg', 'image/jpeg'],
  ['IMG_2.HEIC', 'image/heic', '.heic', 'application/octet-stream'],
  ['a', 'image/bmp', '.bmp', 'application/x-bmp'],
  ['a.docx', '', '.docx', 'application/msword'],
  ['a.100%', '', '', 'application/octet-stream'],
])('the key of %s (%s) ends in "%s"', (name, type, extension, contentType) => {
  expect(buildObjectKey({ name, type }, true, new Date(2026, 0, 5, 0, 1))).toEqual({
    key: expect.stringMatching(new RegExp(`^chat/2026-01-05/[0-9a-f]{32}${extension}$`)),
    contentType,
  });
});

test('a file reaches the friend with its bytes and its name, and is sent only once', async () => {
  const { remoteUrl } = await send('first');
  await untilSent('first');
  const { msgContent, ext } = atFriend('first') ?? {};
  expect(parseFileContent(String(msgContent))).toMatchObject({ url: remoteUrl, name: '报告.c#' });
  expect(ext).not.toContain('uploading');
  expect(await (await fetch(remoteUrl)).text()).toBe('季度报告');
  expect((await send('first')).remoteUrl).toBe(remoteUrl);
});

test('a failed upload says why, and a retry in the chat delivers it, also after an update', async () => {
  await expect(send('empty', '')).rejects.toThrow();
  await expect(send('shared', '', { isQuiet: true })).rejects.toThrow();
  jest
    .spyOn(files, 'stat')
    .mockResolvedValueOnce({ size: 2 ** 31, modifiedAt: 0, isDirectory: false });
  await expect(send('huge')).rejects.toThrow();
  jest
    .spyOn(messageDAO, 'batchInsert')
    .mockRejectedValueOnce(new Error('database or disk is full'));
  await expect(send('cramped')).rejects.toThrow();
  ahead = 16 * 60_000;
  await expect(send('skewed')).rejects.toThrow(RefusedError);
  expect(jest.mocked(showAlert).mock.calls.map(([, text]) => text)).toEqual([
    '不能上传空文件',
    '文件过大，无法上传',
    '存储空间不足，请清理后重试',
    '设备时间不准确，请在系统设置中校准时间后重试',
  ]);
  expect([await statusOf('skewed'), atFriend('skewed')]).toEqual([
    MessageLocalStatus.FAILED,
    undefined,
  ]);

  ahead = 0;
  const row = await messageDAO.getMessageByFingerprint('skewed');
  const former = beforeUpdate(row?.msg_content ?? '');
  await messageDAO.updateExt('skewed', {}, former);
  const chat = await openChat();
  const retrying = chat.retry('skewed');
  expect(chat.getState().messages.find(({ id }) => id === 'skewed')?.status).toBe('sending');
  await retrying;
  await untilSent('skewed');
  expect(atFriend('skewed')?.msgContent).toContain('/objects/chat/');
  // The room tells of whatever rejects: a person would read the reason twice.
  await chat.retry('empty');
});

test('files of one pick go out in its order, past one that fails and one that is deleted', async () => {
  const delays = [60_000, 600, 300, 0];
  phone.service.faults.onRequest(({ method }) =>
    method === 'PUT' ? { delay: delays.shift() ?? 0 } : undefined,
  );
  const storing = jest.spyOn(messageDAO, 'batchInsert');
  const line = new Line();
  const gone: string[] = [];
  const sending: Promise<unknown>[] = [];
  for (const name of ['endless', 'slow', 'nothing', 'middling', 'fast']) {
    const left = delays.length;
    const text = name === 'nothing' ? '' : name;
    sending.push(
      send(name, text, { line }).then(
        () => gone.push(name),
        () => {},
      ),
    );
    // Each upload has to get its own delay.
    await (text ? waitFor(() => expect(delays).toHaveLength(left - 1)) : sending.at(-1));
  }
  await (await openChat()).remove(['endless']);
  await Promise.all(sending);
  expect(gone).toEqual(['slow', 'middling', 'fast']);
  await untilSent('fast');
  // Those behind move below what has gone out, in one write: one for each would hold up the chat.
  const moved = storing.mock.calls.map(([rows]) => rows.map(row => row.finger_print));
  expect(moved).toContainEqual(['middling', 'fast']);
});

test.each(['deleted', 'recalled'])('what is %s while uploaded is never sent', async how => {
  phone.service.faults.onRequest(({ method }) =>
    method === 'PUT' ? { delay: 60_000 } : undefined,
  );
  const sending = send(how).catch(({ name }) => name);
  await waitFor(async () => expect(await statusOf(how)).toBe(MessageLocalStatus.PENDING));
  const chat = await openChat();
  await (how === 'deleted' ? chat.remove([how]) : chat.recall(how));
  expect([await sending, atFriend(how)]).toEqual(['Withdrawn', undefined]);
  expect(showAlert).not.toHaveBeenCalled();
  expect(await files.exists(`${files.cacheDirectory}/${how}`)).toBe(false);
});

test('an upload that the end of the app cut off goes on at the next start, once', async () => {
  const { sendUnstored } = await import('../../im/messages/sendMessage');
  const { resumeUploads } = await import('../../media/upload/sendMedia');
  const noted = () => StorageUtils.getObject<unknown[]>('unstored-messages');
  const put = jest.fn();
  phone.service.faults.onRequest(({ method }) => {
    if (method === 'PUT') put();
    return undefined;
  });
  await send('whole');
  await waitFor(async () => expect(await noted()).toEqual([]));

  // Which may have been for an update.
  const content = beforeUpdate(`${files.cacheDirectory}/whole`);
  const left = ['cut off', 'whole'].map(fingerprint => ({
    userId: phone.own,
    peer: { id: phone.friend, isGroup: false },
    message: { type: 'file', content, extra: { fileName: 'a.c#', uploading: true }, fingerprint },
  }));
  await StorageUtils.setObject('unstored-messages', left);
  await sendUnstored(resumeUploads);
  await untilSent('cut off');
  expect(atFriend('cut off')?.msgContent).toContain('/objects/chat/');
  await waitFor(async () => expect(await noted()).toEqual([]));
  expect(put).toHaveBeenCalledTimes(2);

  // A browser ends the requests of a page that is left, which then stores nothing any more.
  phone.service.faults.onRequest(({ path }) =>
    path.endsWith('/getStsToken') ? { status: 500, body: {} } : undefined,
  );
  const storing = jest
    .spyOn(messageDAO, 'updateLocalStatus')
    .mockReturnValueOnce(new Promise(() => {}));
  void send('left').catch(() => {});
  await waitFor(() => expect(storing).toHaveBeenCalled());
  expect(await noted()).toMatchObject([{ message: { fingerprint: 'left' } }]);
});

async function reconnect() {
  const { getGlobalTCPManager } = await import('../../im/connection/coordinator');
  const connection = getGlobalTCPManager();
  connection.forceReconnect();
  await new Promise<void>(resolve => connection.on('loginAck', () => resolve()));
}
const loseNetworkForAMoment = () => {
  for (const isConnected of [false, true]) mockNetwork.emit('change', { isConnected });
};

test.each([
  ['a sleep, after which the connection is new', reconnect],
  ['a gap in the network that the connection outlives', loseNetworkForAMoment],
])('an upload that fails only after %s is repeated', async (how, goAway) => {
  const { fetch } = globalThis;
  const sending = jest.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    if (request[1]?.method !== 'PUT') return fetch(...request);
    sending.mockRestore();
    await goAway();
    throw new Error('The network connection was lost.');
  });
  await send(how);
  await untilSent(how);
  expect(showAlert).not.toHaveBeenCalled();
});

test('an expired file is forwarded from its copy under a new address, or not at all', async () => {
  const { prepareForwardMessage, prepareMergeForwardMessage } = await import(
    '../../media/forwarding'
  );
  const { remoteUrl: url } = await send('old', '季度报告', { extra: { fileName: 'a.mp4' } });
  const content = JSON.stringify({ url, name: 'a.mp4', size: 12, coverUrl: 'old' });
  const message = { type: 'video', content, timestamp: 0 } as const;
  expect(await prepareForwardMessage(message, CHAT_FILE_EXPIRY_MS)).toEqual({
    content: url,
    extra: { fileName: 'a.mp4', fileSize: 12, thumbnailUrl: 'old' },
  });

  const renewed = await prepareForwardMessage(message, CHAT_FILE_EXPIRY_MS + 1);
  expect(renewed?.content).not.toBe(url);
  expect(await (await fetch(renewed?.content ?? '')).text()).toBe('季度报告');
  expect(renewed?.extra?.thumbnailUrl).toContain(`${renewed?.content}?x-oss-process=video/`);

  // Whoever gets it knows by the end of its address what it is, also when nobody has named it.
  const nameless = await prepareForwardMessage({ ...message, content: url });
  expect(nameless?.content).toMatch(/\.mp4$/);

  const [tail, ext] = ['__MSG_EXT__{ "a": 1 }', '{ "b": 2 }'];
  const item = { msgType: 4, msgContent: content + tail, ext, sendTime: 0 };
  const merged = await prepareMergeForwardMessage(item);
  expect(merged).toEqual({ msgContent: expect.stringContaining(`m_fast"}${tail}`), ext });
  expect(merged?.msgContent).not.toContain(url);
  const [shown] = readMergeForwardItems([{ ...item, ...merged }]).map(received =>
    messageOfItem(received, { id: 'a', isMe: false }),
  );
  expect(isChatFileExpired(shown?.timestamp)).toBe(false);

  await files.remove(`${files.cacheDirectory}/old`);
  expect(await prepareForwardMessage(message)).toBeNull();
  expect(await prepareMergeForwardMessage(item)).toBeNull();
});

test('an upload ends when its person signs out: nothing of it is published in the name of the next', async () => {
  const { uploadFile } = await import('../../media/upload/upload');
  const uri = `${files.cacheDirectory}/private`;
  await files.writeText(uri, '季度报告');
  phone.service.faults.onRequest(({ method }) => {
    if (method !== 'PUT') return undefined;
    void clearLocalAuth();
    return { delay: 1000 };
  });
  await expect(uploadFile({ uri, name: 'a.txt', type: '' })).rejects.toThrow('上传已取消');
});

async function openChat() {
  const { conversationWith } = await import('./openConversation');
  const conversation = conversationWith({ id: phone.friend, isGroup: false });
  await conversation.load();
  return conversation;
}
