/** From the system's hand-over to the messages, with the picker and the sending played. */
import { setImmediate as pause } from 'node:timers/promises';
import { RefusedError } from '../../core/errors';
import { type RouteSnapshot, setNavigationRef } from '../../core/navigation/navigation';
import type { OutgoingMessage } from '../../im/messages/outgoingMessage';
import type { Peer } from '../../im/messages/peer';
import * as sendMedia from '../../media/upload/sendMedia';
import { showAlert } from '../../platform/dialogs/alert';
import type { Share, SharedThing } from '../../platform/sharing/sharedContent.types';
import { files } from '../../platform/storage/files';
import { startIncomingShares } from './coordinator';
import { sendShare } from './sendShare';
import { MAX_SHARE_ITEM_BYTES } from './shareItems';
import { useIncomingShareStore } from './shareStore';
import { SHARE_TASK_TTL_MS } from './shareTask';
import { storedShares } from './storedShares';

let mockHandOver: (share: Share) => Promise<void>;
const mockSend = jest.fn<Promise<void>, [string, OutgoingMessage]>();
jest.mock('../../platform/sharing/sharedContent', () => ({
  onShared(listener: typeof mockHandOver) {
    mockHandOver = listener;
    return () => {};
  },
}));
jest.mock('../../im/messages/sendMessage', () => ({
  sendMessage: ({ id }: Peer, message: OutgoingMessage) => ({ accepted: mockSend(id, message) }),
}));
jest.mock('../../storage', () => ({
  ...jest.requireActual('../../storage'),
  messageDAO: { getMessageByFingerprint: async () => null },
}));
let mockSize: number;
jest.mock('../../platform/storage/files', () => ({
  files: {
    documentDirectory: 'documents',
    exists: async () => false,
    remove: async () => {},
    stat: async () => ({ size: mockSize }),
  },
}));
jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../../platform/dialogs/alert', () => ({
  showAlert: jest.fn((_title, _message, buttons) => buttons?.[0].onPress()),
}));
jest.mock('../../core/log');

const store = useIncomingShareStore.getState();
const openPicker = jest.fn();
const inFront = jest.fn<RouteSnapshot | undefined, []>();
let stop: () => void;

beforeEach(() => {
  jest.clearAllMocks();
  mockSize = 1;
  mockSend.mockResolvedValue();
  setNavigationRef({
    isReady: () => true,
    getCurrentRoute: inFront,
    getRootState: () => ({ routeNames: ['ShareConversationPicker'] }),
    navigate: openPicker,
  });
  stop = startIncomingShares();
});
afterEach(async () => {
  stop();
  await store.loadPendingTask(Date.now() + SHARE_TASK_TTL_MS);
  expect(await storedShares.getPendingTasks()).toEqual([]);
});

const share = (...things: (string | SharedThing)[]) =>
  handOver({
    things: things.map(text => (typeof text === 'string' ? { text } : text)),
    source: { platform: 'android', entry: 'share_intent' },
  });
/** In a browser. */
const paste = (text: string) => handOver({ things: [{ text }] });

async function handOver(shared: Share) {
  await mockHandOver(shared);
  await store.loadPendingTask();
  await pause();
}

async function sendTo(id: string, note = '') {
  await store.setTarget({ id, type: 'single', name: id });
  await store.setNote(note);
  await store.setTaskStatus('confirmed');
  await sendShare(useIncomingShareStore.getState().activeTask?.id ?? '', { id, isGroup: false });
}

const refuseOnce = (refused: string) => {
  let hasRefused = false;
  mockSend.mockImplementation(async (_, { content }) => {
    if (content !== refused || hasRefused) return;
    hasRefused = true;
    throw new RefusedError('全员禁言中');
  });
};
const sent = () => mockSend.mock.calls.map(([to, { content }]) => `${to} ${content}`);
const fingerprints = () => new Set(mockSend.mock.calls.map(([, { fingerprint }]) => fingerprint));
const alerts = () => jest.mocked(showAlert).mock.calls.map(([, message]) => message);

test('what fails is named, the rest arrives, and after a restart only that is sent, as the same message', async () => {
  refuseOnce('二');
  await share('一', '二', '三');
  await sendTo('li', '请看');
  expect(alerts()).toEqual(['文本：全员禁言中']);

  store.reset();
  await store.loadPendingTask();
  await sendTo('li', '请看');
  expect(sent()).toEqual(['li 一', 'li 二', 'li 三', 'li 请看', 'li 二']);
  expect(fingerprints().size).toBe(4);
  expect(useIncomingShareStore.getState().activeTask).toBeNull();
});

test('a half-sent share goes to another conversation whole, as new messages', async () => {
  refuseOnce('二');
  await share('一', '二');
  await sendTo('li', '请看');
  await sendTo('wang', '请看');
  expect(sent().slice(3)).toEqual(['wang 一', 'wang 二', 'wang 请看']);
  expect(fingerprints().size).toBe(6);
});

const file = (name: string, saveAs = async () => {}) => ({ name, mimeType: '', size: 0, saveAs });

test('a file is measured, whatever its app says of its size', async () => {
  mockSize = 5_000_000;
  await share(file('a.pdf'));
  expect(useIncomingShareStore.getState().activeTask?.items).toMatchObject([{ size: mockSize }]);
  mockSize = MAX_SHARE_ITEM_BYTES + 1;
  await share(file('b.pdf'));
  expect(alerts()).toEqual(['单个文件不能超过200MB']);
});

test('files that cannot be read, or have gone since, are named', async () => {
  await share(
    file('a.pdf', () => Promise.reject(new Error('EACCES'))),
    file('b.pdf'),
    '一',
  );
  await sendTo('li');
  expect(alerts()).toEqual(['a.pdf', 'b.pdf：文件已不存在']);
  expect(sent()).toEqual(['li 一']);
});

test('a file that is deleted while it is uploaded is not asked about, and the rest arrives', async () => {
  jest.spyOn(files, 'exists').mockResolvedValueOnce(true);
  jest.spyOn(sendMedia, 'sendMediaMessage').mockRejectedValueOnce(new sendMedia.Withdrawn());
  await share(file('a.pdf'), '一');
  await sendTo('li');
  expect(alerts()).toEqual([]);
  expect(sent()).toEqual(['li 一']);
});

test('a share that was left is asked about again only when the next one comes, and then that one', async () => {
  await share('一');
  await store.loadPendingTask();
  expect(openPicker).toHaveBeenCalledTimes(1);
  await share('二');
  await sendTo('li');
  const [first, again, next] = openPicker.mock.calls.map(([, { taskId }]) => taskId);
  expect([again === first, next === first, openPicker.mock.calls.length]).toEqual([true, false, 3]);
});

test('what is dropped on an open chat is meant for it, also when that is left before it is read', async () => {
  inFront.mockReturnValueOnce({ name: 'ChatRoom', params: { sessionId: 'li', name: '李娜' } });
  await paste('一');
  // And the next one, on the question about the first.
  inFront.mockReturnValueOnce({ name: 'ShareConversationPicker' });
  await paste('二');
  const target = { id: 'li', type: 'single', name: '李娜' };
  for (const content of ['一', '二']) {
    const { activeTask } = useIncomingShareStore.getState();
    expect(activeTask).toMatchObject({ status: 'pending', target, items: [{ content }] });
    await store.abandonTask();
    await store.loadPendingTask();
  }
});

test('what is pasted does not wait for what was pasted before it and failed, and goes on after a reload', async () => {
  refuseOnce('一');
  await paste('一');
  await sendTo('li');
  await paste('二');
  mockSend.mockReturnValueOnce(new Promise(() => {}));
  void sendTo('wang');
  await pause();

  stop();
  store.reset();
  stop = startIncomingShares();
  await pause();
  expect(sent()).toEqual(['li 一', 'wang 二', 'wang 二']);
  expect(fingerprints().size).toBe(2);
  expect(openPicker).toHaveBeenCalledTimes(2);
});

test('a sign-out in the middle ends the sending and forgets the share', async () => {
  await share('一', '二');
  mockSend.mockImplementation(store.discardTargetedTasks);
  await sendTo('li', '请看');
  expect(sent()).toEqual(['li 一']);
  expect(await storedShares.getPendingTasks()).toEqual([]);
});
