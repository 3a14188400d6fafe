/** The list of an open conversation against the database; the server is out of reach. */

import { useAuthStore } from '../../auth/authStore';
import { syncEmitter } from '../../core/events';
import { beijingTime } from '../../core/time/beijingTime';
import { getGlobalTCPManager } from '../../im/connection/coordinator';
import { voiceApi } from '../../media/voice/voiceApi';
import {
  MessageLocalStatus,
  messageDAO,
  messageOutboxDAO,
  type NewMessage,
  sessionDAO,
  sqliteService,
} from '../../storage';
import { transcribe } from '../voice/transcription';
import { conversationWith, type OpenConversation } from './openConversation';

jest.mock('../../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));

const OWN = '1000000000000000001';
const FRIEND = '1000000000000000002';
const START = Date.UTC(2026, 0, 5);

/** Message n was written n seconds after the start. */
const aMessage = (n: number, over: Partial<NewMessage> = {}): NewMessage => ({
  finger_print: `m${n}`,
  msg_from: FRIEND,
  msg_to: OWN,
  combine_id: `${OWN}-${FRIEND}`,
  msg_seq: String(n + 1),
  msg_type: 0,
  msg_content: String(n),
  send_time: beijingTime(START + n * 1000),
  local_status: MessageLocalStatus.COMPLETED,
  ...over,
});

/** Stores the messages with these numbers, as a sync page does. */
async function arrive(from: number, to: number) {
  const numbers = Array.from({ length: to - from + 1 }, (_, index) => from + index);
  await messageDAO.batchInsert(numbers.map(n => aMessage(n)));
  syncEmitter.emit('messagesChanged');
}

let conversation: OpenConversation;
let leave: () => void;

async function open(openAt?: string) {
  conversation = conversationWith({ id: FRIEND, isGroup: false });
  leave = conversation.subscribe(() => {});
  await conversation.load(openAt);
}

const state = () => conversation.getState();

/** "81..100" for a list without a gap. */
function shown() {
  const numbers = state().messages.map(({ content }) => Number(content));
  const [first = 0] = numbers;
  const hasGap = numbers.some((n, at) => n !== first + at);
  return hasGap ? numbers : `${first}..${numbers.at(-1)}`;
}

async function until(isTrue: () => unknown) {
  for (const end = Date.now() + 10_000; !isTrue(); ) {
    if (Date.now() > end) throw new Error(`never: ${isTrue}, but ${JSON.stringify(shown())}`);
    await new Promise(resolve => setTimeout(resolve, 1));
  }
}

const theServerSays = (meta: { hasMoreBefore: boolean; oldestMsgSeq: string }) =>
  syncEmitter.emit('messageSyncComplete', FRIEND, {
    direction: 'BEFORE',
    friendId: FRIEND,
    groupId: null,
    newestMsgSeq: null,
    hasMoreAfter: true,
    ...meta,
  });

beforeEach(async () => {
  // A read that was under way when the database closed says so.
  for (const level of ['debug', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation();
  }
  await sqliteService.init();
  useAuthStore.setState({ user: { id: OWN, username: OWN }, isAuthenticated: true });
});

afterEach(async () => {
  leave();
  await sqliteService.deleteDatabase();
});

test('opens at the newest and goes back page by page, whatever arrives meanwhile', async () => {
  await arrive(1, 100);
  await open();
  expect(shown()).toBe('81..100');
  const [oldest] = state().messages;

  await conversation.loadMore();
  await arrive(101, 130);
  await until(() => shown() === '61..130');
  await conversation.loadMore();
  expect(shown()).toBe('41..130');
  expect(state().messages[40]).toBe(oldest);

  for (let page = 0; page < 2; page += 1) await conversation.loadMore();
  expect(shown()).toBe('1..130');
});

test('the server continues where the database ends', async () => {
  await arrive(50, 60);
  await open();
  const ask = jest.spyOn(getGlobalTCPManager(), 'syncMessages');
  const loading = conversation.loadMore();
  await until(() => ask.mock.lastCall?.[0] === 'BEFORE');
  expect(state().isLoadingMore).toBe(true);
  await messageDAO.batchInsert([aMessage(48), aMessage(49)]);
  theServerSays({ hasMoreBefore: false, oldestMsgSeq: '49' });
  await loading;
  expect(shown()).toBe('48..60');
  await conversation.loadMore();
  expect(state()).toMatchObject({ hasMore: false, isLoadingMore: false });
});

test('without an answer of the server there may still be older messages', async () => {
  await arrive(50, 60);
  await open();
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick', 'queueMicrotask'] });
  void conversation.loadMore();
  while (state().isLoadingMore) await jest.advanceTimersByTimeAsync(1000);
  jest.useRealTimers();
  expect(state()).toMatchObject({ hasMore: true, isLoadingMore: false });
});

test('opens at a found message without losing what came after it', async () => {
  await arrive(1, 100);
  await open('m40');
  expect(shown()).toBe('20..100');
  await arrive(101, 101);
  await until(() => shown() === '20..101');
});

test('a robot goes by the name that its message brings, in quotes and records too', async () => {
  const ext = JSON.stringify({ senderName: '构建通知' });
  await messageDAO.batchInsert([aMessage(1, { msg_from: 'webhook_7', ext })]);
  await open();
  expect(state().messages[0]?.senderName).toBe('构建通知');
});

test('a short chat keeps what is being read when more than a page arrives at once', async () => {
  await arrive(1, 15);
  await open();
  await arrive(16, 60);
  await until(() => shown() === '1..60');
});

test('after a long absence the list begins anew, without a gap', async () => {
  await arrive(1, 30);
  await open();
  await arrive(31, 1000);
  await until(() => shown() === '801..1000');
  expect(state().beginnings).toBe(1);
  await conversation.loadMore();
  expect(shown()).toBe('781..1000');
});

test('a snapshot that brings the same messages piece by piece is no new beginning', async () => {
  await arrive(1, 40);
  await open();
  await messageDAO.deleteAllMessages();
  await arrive(1, 30);
  await until(() => shown() === '21..30');
  await arrive(31, 40);
  await until(() => shown() === '21..40');
  expect(state().beginnings).toBe(0);
});

test('a list that begins anew while older messages are asked for can still go back', async () => {
  await arrive(1, 20);
  await open();
  const ask = jest.spyOn(getGlobalTCPManager(), 'syncMessages');
  const loading = conversation.loadMore();
  await until(() => ask.mock.lastCall?.[0] === 'BEFORE');
  await arrive(21, 1000);
  await until(() => shown() === '801..1000');
  theServerSays({ hasMoreBefore: false, oldestMsgSeq: '2' });
  await loading;
  await conversation.loadMore();
  expect(shown()).toBe('781..1000');
});

test('a change replaces its own message only; the same data change nothing', async () => {
  await arrive(1, 3);
  await open();
  const before = state();
  const drawn = jest.fn();
  const stop = conversation.subscribe(drawn);
  await arrive(1, 3);
  await messageDAO.markRecalled('m2');
  syncEmitter.emit('messagesChanged');
  await until(() => state() !== before);
  stop();
  const [first, second, third] = state().messages;
  expect(first).toBe(before.messages[0]);
  expect(third).toBe(before.messages[2]);
  expect(second).toMatchObject({ type: 'action', content: '撤回了一条消息' });
  expect(drawn).toHaveBeenCalledTimes(1);
});

test('a message names the person who sent it, not their phone', async () => {
  const own = aMessage(2, { msg_from: `${OWN}-3` });
  await messageDAO.batchInsert([aMessage(1, { msg_from: `${FRIEND}-4` }), own]);
  await open();
  expect(state().messages.map(({ senderId }) => senderId)).toEqual([FRIEND, OWN]);
});

test('what nothing will send any more is marked as failed', async () => {
  const unsent = { msg_from: OWN, local_status: MessageLocalStatus.PENDING };
  await messageDAO.insert(aMessage(1, unsent));
  await messageDAO.insert(aMessage(2, unsent));
  await messageOutboxDAO.enqueue({ type: 2, fp: 'm2' });
  await open();
  expect(state().messages.map(({ status }) => status)).toEqual(['failed', 'sending']);
});

test('a card that changes quickly never goes by the version of a former one', async () => {
  await messageDAO.batchInsert([aMessage(1, { ext: '{"cardVersion":1}' })]);
  await open();
  const seen: string[] = [];
  const stop = conversation.subscribe(() => {
    const [card] = state().messages;
    seen.push(`${card?.content} ${card?.extra?.cardVersion}`);
  });
  const storing = Array.from({ length: 20 }, async (_, at) => {
    for (let turn = 0; turn < at; turn += 1) await new Promise(resolve => setImmediate(resolve));
    syncEmitter.emit('messagesChanged');
    await conversation.update('m1', { content: `${at}`, extra: { cardVersion: at } });
  });
  await Promise.all(storing);
  stop();
  expect(seen).toEqual(storing.map((_, at) => `${at} ${at}`));
});

test('a passing mark outlives a new read, and is not stored', async () => {
  await messageDAO.insert(aMessage(1, { msg_type: 3, ext: '{"duration":2}' }));
  await open();
  await conversation.update('m1', { extra: { voiceTextLoading: true } });
  await arrive(2, 2);
  await until(() => state().messages.length === 2);
  expect(state().messages[0]?.extra).toEqual({ duration: 2, voiceTextLoading: true });

  await conversation.update('m1', { extra: { voiceText: '你好', voiceTextLoading: false } });
  const row = await messageDAO.getMessageByFingerprint('m1');
  expect(JSON.parse(row?.ext ?? '')).toEqual({ duration: 2, voiceText: '你好' });
});

test('a transcript stays under way when other messages come', async () => {
  const { promise, resolve } = Promise.withResolvers<string>();
  jest.spyOn(voiceApi, 'sttUrl').mockReturnValue(promise);
  await messageDAO.insert(aMessage(1, { msg_type: 3, ext: '{"duration":2}' }));
  await open();
  const transcribing = transcribe({ id: 'm1', content: 'https://files.test/1' }, conversation);
  await arrive(2, 2);
  await until(() => state().messages.length === 2);
  expect(state().messages[0]?.extra).toEqual({ duration: 2, voiceTextLoading: true });
  resolve('你好');
  await transcribing;
  expect(state().messages[0]?.extra?.voiceText).toBe('你好');
});

test('an answer reaches a chat that was left and opened again meanwhile', async () => {
  await messageDAO.insert(aMessage(1, { ext: '{"cardVersion":1}' }));
  await open();
  const former = conversation;
  leave();
  await open();
  await former.update('m1', { content: 'done', extra: { cardVersion: 2 } });
  await until(() => state().messages[0]?.content === 'done');
  expect(state().messages[0]?.extra?.cardVersion).toBe(2);
});

describe('deleting', () => {
  const session = () => sessionDAO.getSessionByFriendId(OWN, FRIEND);

  test.each([
    ['a picture', { msg_type: 2, msg_content: '{"url":"https://files.test/1"}' }, '[图片]'],
    ['a voice message', { msg_type: 3, ext: '{"duration":7}' }, '[语音]7s'],
    ['a recalled message', { is_recall: 1 }, '撤回了一条消息'],
  ])('leaves %s as the last message', async (_, over, preview) => {
    await messageDAO.batchInsert([aMessage(1, over), aMessage(2)]);
    const last = { userId: OWN, friendId: FRIEND, content: '2', msgType: 0, msgSeq: '3' };
    await sessionDAO.updateLastMessageByConversation(last);
    const place = { updated_at: (await session())?.updated_at, unread_num: 1 };
    await open();
    await conversation.remove(['m2']);
    expect(state().messages).toHaveLength(1);
    expect(await session()).toMatchObject({ content: preview, ...place });

    await conversation.remove(['m1']);
    expect(await session()).toMatchObject({ content: '', msg_type: 0, ...place });
    // Else each synchronisation would write it anew, over what comes meanwhile.
    expect(await sessionDAO.getSessionsShowingDeleted(OWN)).toEqual([]);
    await messageDAO.batchInsert([aMessage(1), aMessage(2)]);
    expect(await messageDAO.getMessageByFingerprint('m2')).toBeNull();
  });

  test.each([
    [12, '69..88'],
    [20, '61..80'],
  ])('%i of a page brings older ones in their place', async (count, left) => {
    await arrive(1, 100);
    await open();
    const newest = state().messages.slice(-count);
    await conversation.remove(newest.map(({ id }) => id));
    await until(() => shown() === left);
    expect(state().hasMore).toBe(true);
  });

  test('also takes one that the list has lost since it was chosen', async () => {
    await arrive(1, 100);
    await open();
    await conversation.remove(['m1']);
    expect(await messageDAO.getMessageByFingerprint('m1')).toBeNull();
  });

  test('that fails shows the messages again', async () => {
    await arrive(1, 3);
    await open();
    jest.spyOn(messageDAO, 'deleteLocally').mockRejectedValueOnce(new Error('disk full'));
    await expect(conversation.remove(['m2'])).rejects.toThrow('disk full');
    await until(() => shown() === '1..3');
  });
});

test.each([
  ['while the chat opens', async () => {}, () => conversation.load()],
  ['after a change', () => conversation.load(), () => syncEmitter.emit('messagesChanged')],
])('a withdrawn message does not come back by a read %s', async (_, prepare, read) => {
  const picture = aMessage(2, { msg_from: OWN, msg_type: 2 });
  await arrive(1, 1);
  conversation = conversationWith({ id: FRIEND, isGroup: false });
  leave = conversation.subscribe(() => {});
  await prepare();
  await messageDAO.insert(picture);
  const readRows = messageDAO.getNewestMessages;
  const reading = jest.spyOn(messageDAO, 'getNewestMessages');
  const isOver = new Promise<void>(resolve =>
    reading.mockImplementationOnce(async (...question) => {
      const rows = await readRows(...question);
      await messageDAO.deleteMessage('m2');
      syncEmitter.emit('messageWithdrawn', 'm2');
      resolve();
      return rows;
    }),
  );
  await read();
  await isOver;
  await arrive(3, 3);
  await until(() => state().messages.at(-1)?.id === 'm3');
  expect(state().messages.map(({ id }) => id)).toEqual(['m1', 'm3']);
  // It may be tried again, as a shared picture is.
  await messageDAO.insert(picture);
  await arrive(4, 4);
  await until(() => shown() === '1..4');
});

test('what is on its way stands below what the server has, which dates it later, in the order of writing', async () => {
  await open();
  void conversation.send({ type: 'text', content: '2' });
  void conversation.send({ type: 'file', content: '3', extra: { uploading: true } });
  void conversation.send({ type: 'text', content: '4' });
  const later = beijingTime(Date.now() + 60_000);
  await messageDAO.batchInsert([aMessage(1, { send_time: later })]);
  syncEmitter.emit('messagesChanged');
  await until(() => state().messages.length === 4);
  expect(shown()).toBe('1..4');
});

test('an upload stands below what was written before it, and above the answers that come meanwhile', async () => {
  await open();
  void conversation.send({ type: 'text', content: '1' });
  void conversation.send({ type: 'file', content: '2', extra: { uploading: true } });
  await until(() => shown() === '1..2');
  const [text] = state().messages;
  // The server has the text now, and dates it later.
  const seconds = (n: number) => ({ send_time: beijingTime(Date.now() + n * 1000) });
  await messageDAO.batchInsert([
    aMessage(1, { finger_print: text?.id, msg_from: OWN, msg_to: FRIEND, ...seconds(60) }),
    aMessage(3, seconds(90)),
  ]);
  syncEmitter.emit('messagesChanged');
  await until(() => state().messages.length === 3);
  expect(shown()).toBe('1..3');
});

test('rooms of one conversation share its messages until the last of them closes', async () => {
  await arrive(1, 3);
  await open();
  expect(conversationWith({ id: `${FRIEND}-4`, isGroup: false })).toBe(conversation);
  expect(conversationWith({ id: FRIEND, isGroup: true })).not.toBe(conversation);
  leave();
  expect(conversationWith({ id: FRIEND, isGroup: false })).not.toBe(conversation);
});
