/** The open conversation of one phone, the service, and another person on a scripted phone. */

import type { Service } from '../../../server/service';
import { TestPhone } from '../../../server/testing/testPhone';
import { setActivity } from '../../../test/doubles/activity';
import { signIn, startPhone } from '../../../test/phone';
import { StorageUtils } from '../../core/device/keyValue';
import { asFields, asList } from '../../core/read';
import type { TCPConnectionManager } from '../../im/connection/connection';
import { CommandType, TypeuEnum } from '../../im/connection/protocol';
import type { Peer } from '../../im/messages/peer';
import { forgetUnstored } from '../../im/messages/unstored';
import { MessageLocalStatus, messageDAO, messageOutboxDAO, sessionDAO } from '../../storage';
import type { DisplayMessage } from '../displayMessage';
import { canRecall } from '../room/messageRules';
import type { OpenConversation } from './openConversation';

jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../../platform/network/reachability', () => ({
  reachability: { subscribe: () => () => {} },
}));
jest.mock('../../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));

let phone: Awaited<ReturnType<typeof startPhone>>;
let service: Service;
/** How far the service's clock is ahead of the phone's. */
let lead = 0;
let connection: TCPConnectionManager;
let conversationWith: (peer: Peer) => OpenConversation;
let own: string;
let friend: string;
let friendsPhone: TestPhone;
let conversation: OpenConversation;
let leave: () => void;

beforeAll(async () => {
  for (const level of ['debug', 'warn'] as const) jest.spyOn(console, level).mockImplementation();
  phone = await startPhone({ clock: () => Date.now() + lead });
  ({ service, own, friend, friendsPhone } = phone);
  ({ conversationWith } = await import('./openConversation'));
  connection = (await import('../../im/connection/coordinator')).getGlobalTCPManager();
  await enter({ id: friend, isGroup: false });
});

afterAll(async () => {
  leave();
  await phone.stop();
});

async function enter(peer: Peer) {
  leave?.();
  conversation = conversationWith(peer);
  leave = conversation.subscribe(() => {});
  await conversation.load();
}

async function until(isTrue: () => unknown) {
  for (const end = Date.now() + 10_000; !(await isTrue()); ) {
    if (Date.now() > end) throw new Error(`never: ${isTrue}, but ${shown(5)}`);
    await new Promise(resolve => setTimeout(resolve, 5));
  }
}

async function goOffline() {
  setActivity('background');
  await until(() => !connection.isConnected());
}

/** The newest n, as the screen shows them. */
const shown = (n: number) =>
  conversation
    .getState()
    .messages.slice(-n)
    .map(({ content, status }) => `${content} ${status}`);

const idOf = (content: string) =>
  conversation.getState().messages.findLast(message => message.content === content)?.id ?? '';

const write = (content: string) => conversation.send({ type: 'text', content });

const receive = async (): Promise<unknown> =>
  (await friendsPhone.push(TypeuEnum.SINGLE_CHAT)).fields.msgContent;

const answer = (msgContent: string, fp?: string) =>
  friendsPhone.ask(
    TypeuEnum.SINGLE_CHAT,
    { to: own, groupId: null, msgType: 0, msgContent, ext: null },
    fp,
  );

test('messages show at once, and arrive in the order of writing', async () => {
  const texts = ['一', '二', '三', '四', '五', '六', '七', '八', '九', '十'];
  const sends = texts.map(write);
  expect(shown(10)).toEqual(texts.map(text => `${text} sending`));
  await Promise.all(sends);
  expect(shown(10)).toEqual(texts.map(text => `${text} sent`));
  for (const text of texts) expect(await receive()).toBe(text);
  expect(await sessionDAO.getSessionByFriendId(own, friend)).toMatchObject({ content: '十' });
});

test('a message on its way knows its moment of sending, not only the second', async () => {
  const before = Date.now();
  const sent = write('此刻');
  expect(conversation.getState().messages.at(-1)?.timestamp).toBeGreaterThanOrEqual(before);
  await sent;
  await receive();
});

test('an answer comes, and is taken back', async () => {
  await answer('收到', 'answer');
  await until(() => shown(1)[0] === '收到 sent');
  await friendsPhone.ask(TypeuEnum.MESSAGE_RECALL, { fp: 'answer' });
  await until(() => shown(1)[0] === '撤回了一条消息 sent');
});

test('an own message is recalled for everybody', async () => {
  await write('发错了');
  await conversation.recall(idOf('发错了'));
  await until(() => shown(1)[0] === '撤回了一条消息 sent');
  expect(await receive()).toBe('发错了');
  await friendsPhone.push(TypeuEnum.MESSAGE_RECALL);
  const session = await sessionDAO.getSessionByFriendId(own, friend);
  expect(session).toMatchObject({ content: '撤回了一条消息' });
});

test.each(['deleted', 'recalled'])(
  'what is written offline goes out later, but not what was %s meanwhile',
  async how => {
    await goOffline();
    const [first, second, third] = ['早', '不说了', '晚'].map(write);
    const discarded = expect(second).rejects.toThrow('Message discarded');
    const id = idOf('不说了');
    await (how === 'deleted' ? conversation.remove([id]) : conversation.recall(id));
    await discarded;
    expect(shown(2)).toEqual(['早 sending', '晚 sending']);

    setActivity('active');
    await Promise.all([first, third]);
    expect(shown(2)).toEqual(['早 sent', '晚 sent']);
    expect([await receive(), await receive()]).toEqual(['早', '晚']);
  },
);

test('what was deleted in the last moment of the app is gone by the next start, and never sent', async () => {
  await goOffline();
  write('算了').catch(() => {});
  const id = idOf('算了');
  await until(() => messageDAO.getMessageByFingerprint(id));
  const cutOff = () => new Promise<void>(() => {});
  jest.spyOn(messageOutboxDAO, 'delete').mockImplementationOnce(cutOff);
  jest.spyOn(messageDAO, 'deleteLocally').mockImplementationOnce(cutOff);
  void conversation.remove([id]);
  await until(async () =>
    JSON.stringify(await StorageUtils.getObject('unfinished-deletions')).includes(id),
  );

  setActivity('active');
  await write('在');
  expect(await receive()).toBe('在');
  expect(await messageDAO.getMessageByFingerprint(id)).toBeNull();
  expect(await StorageUtils.getObject('unfinished-deletions')).toEqual([]);
});

test('a refused message says so, and can be sent again', async () => {
  await friendsPhone.ask(TypeuEnum.FRIEND_TO_BLACK_LIST, { name: [own] });
  await expect(write('在吗')).rejects.toThrow();
  expect(shown(1)).toEqual(['在吗 failed']);
  await friendsPhone.ask(TypeuEnum.FRIEND_REMOVE_BLACK_LIST, { name: [own] });
  await write('还在吗');
  await conversation.retry(idOf('在吗'));
  expect(shown(2)).toEqual(['还在吗 sent', '在吗 sent']);
  expect([await receive(), await receive()]).toEqual(['还在吗', '在吗']);
});

test('a message that got no answer reaches the other once, however often it is sent', async () => {
  const stop = service.faults.onPacket(({ type }, { direction }) =>
    type === CommandType.RECEIVED && direction === 'out' ? 'drop' : undefined,
  );
  const lost = expect(write('在路上')).rejects.toThrow();
  expect(await receive()).toBe('在路上');
  await connection.discardOutgoing(idOf('在路上'));
  await lost;
  stop();
  await conversation.retry(idOf('在路上'));
  expect(shown(1)).toEqual(['在路上 sent']);
  await write('到了');
  expect(await receive()).toBe('到了');
});

test('a deleted message is gone for its user on the server too, and only for this user', async () => {
  for (const text of ['在路上', '到了']) {
    await write(text);
    await receive();
  }
  await conversation.remove([idOf('到了')]);
  const { accessToken } = await signIn('13800000001');
  const login = { userId: own, token: String(accessToken), device: 3 };
  const otherPhone = await TestPhone.logIn(service.imPort, login);
  const newest = async (phone: TestPhone, friendId: string) => {
    const request = { direction: 'LATEST', friendId, limit: 1 };
    const { value } = await phone.fetch(TypeuEnum.SESSION_MESSAGE_PAGE, request);
    return asFields(asList(asFields(value).data)[0]).msgContent;
  };
  await until(async () => (await newest(otherPhone, friend)) === '在路上');
  expect(await newest(friendsPhone, own)).toBe('到了');
  await otherPhone.leave();
});

test('history that this phone does not hold comes from the server', async () => {
  await write('在此之前');
  await receive();
  const texts = Array.from({ length: 60 }, (_, at) => `第${at}条`);
  await goOffline();
  for (const text of texts) await answer(text);
  setActivity('active');
  await until(() => idOf('第59条'));
  await messageDAO.deleteMessagesByCombineId(messageDAO.generateCombineId(own, friend));

  await enter({ id: friend, isGroup: false });
  await until(() => idOf('第59条'));
  await until(async () => {
    await conversation.loadMore();
    return idOf('在此之前');
  });
  const contents = conversation.getState().messages.map(({ content }) => content);
  expect(contents.slice(-61)).toEqual(['在此之前', ...texts]);
});

test('a group answers with a receipt alone', async () => {
  const sessions = await sessionDAO.getSessionsByUserId(own);
  const groupId = sessions.find(({ group_id }) => group_id)?.group_id ?? '';
  await enter({ id: groupId, isGroup: true });
  await write('大家好');
  expect(shown(1)).toEqual(['大家好 sent']);
  const row = await messageDAO.getMessageByFingerprint(idOf('大家好'));
  expect(row).toMatchObject({ group_id: groupId, local_status: MessageLocalStatus.COMPLETED });
});

test.each([
  ['a chat', false],
  ['a group', true],
])(
  'in %s a message stands where everybody else has it, though it was overtaken',
  async (_, isGroup) => {
    const sessions = await sessionDAO.getSessionsByUserId(own);
    const groupId = sessions.find(({ group_id }) => group_id)?.group_id ?? '';
    await enter({ id: isGroup ? groupId : friend, isGroup });
    const stop = service.faults.onPacket(({ dataContent }, { direction }) =>
      direction === 'in' && dataContent?.includes('先写的') ? { delay: 300 } : undefined,
    );
    await Promise.all(['先写的', '后写的'].map(write));
    stop();
    await until(() => shown(2).join() === '后写的 sent,先写的 sent');
    for (const text of ['后写的', '先写的'])
      await friendsPhone.next(({ fields }) => fields.msgContent === text);
  },
);

// The last one: a clock that went back would date what follows before this.
test('a reply stands below what it answers, also when the clock is slow', async () => {
  await enter({ id: friend, isGroup: false });
  lead = 60_000;
  await answer('几点了');
  await until(() => shown(1)[0] === '几点了 sent');
  const sent = write('三点');
  expect(shown(2)).toEqual(['几点了 sent', '三点 sending']);
  await sent;
  expect(await receive()).toBe('三点');
});

test('what was written in the last moment of the app is sent by the next start, once', async () => {
  const { sendUnstored } = await import('../../im/messages/sendMessage');
  const message = { type: 'text' as const, content: '最后一句', fingerprint: 'last-moment' };
  const peer = { id: friend, isGroup: false };
  const left = [
    // Of somebody who used this phone before: it must not go out under another name.
    { userId: '1', peer, message: { ...message, content: '别人的', fingerprint: 'of-another' } },
    { userId: own, peer, message },
  ];
  await StorageUtils.setObject('unstored-messages', left);
  await sendUnstored(() => {});
  await until(() => shown(1)[0] === '最后一句 sent');
  expect(await receive()).toBe('最后一句');

  await until(
    async () => (await StorageUtils.getObject<unknown[]>('unstored-messages'))?.length === 0,
  );
  await sendUnstored(() => {});
  expect(shown(1)).toEqual(['最后一句 sent']);
});

test('what failed on a full phone waits for its sender, also after a new start', async () => {
  const { sendUnstored } = await import('../../im/messages/sendMessage');
  const full = new Error('database or disk is full');
  jest.spyOn(messageOutboxDAO, 'enqueue').mockRejectedValueOnce(full);
  jest.spyOn(messageDAO, 'batchInsert').mockRejectedValueOnce(full);
  jest.spyOn(console, 'error').mockImplementationOnce(() => {});
  await expect(write('满了')).rejects.toThrow(full);

  const left = await StorageUtils.getObject('unstored-messages');
  forgetUnstored(idOf('满了'));
  await StorageUtils.setObject('unstored-messages', left);
  await enter({ id: friend, isGroup: false });
  expect(idOf('满了')).toBe('');
  await sendUnstored(() => {});
  await until(() => shown(5).includes('满了 failed'));
  await conversation.retry(idOf('满了'));
  expect(await receive()).toBe('满了');
});

test('a message can be taken back for two minutes, also when the clock is fast', async () => {
  const rightTime = Date.now;
  const ahead = 7 * 60_000;
  jest.spyOn(Date, 'now').mockImplementation(() => rightTime() + ahead);
  lead -= ahead;
  await write('说早了');
  const message = () =>
    conversation.getState().messages.find(({ content }) => content === '说早了');
  await until(() => Number(message()?.timestamp) < Date.now() - 5 * 60_000);
  const isOffered = (age: number) => canRecall(message() as DisplayMessage, Date.now() + age);
  expect([isOffered(0), isOffered(121_000)]).toEqual([true, false]);
});
