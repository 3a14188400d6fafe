import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import { emojiMarker } from '../../src/core/messages/content';
import { MsgTypeCode } from '../../src/core/messages/kinds';
import { formatSessionPreview } from '../../src/core/messages/preview';
import { CommandType, ServerCommandType, TypeuEnum } from '../../src/im/connection/protocol';
import { groupsOf } from '../groups/groups';
import { openOffice, type TestOffice } from '../testing/office';
import { TestPhone, textTo } from '../testing/testPhone';

const { SINGLE_CHAT, SESSION_MESSAGE_PAGE, SESSION_PAGE, MESSAGE_RECALL } = TypeuEnum;
const { SESSION_READ_SYNC, SESSION_PREF_SYNC, SESSION_DELETE_SYNC, SYNC_COMMAND_ACK } = TypeuEnum;

let office: TestOffice;
let zhang: string;
let li: string;
let clock: number;

beforeEach(async () => {
  clock = Date.parse('2026-01-05T09:00:00+08:00');
  office = await openOffice({ im: { repeatAfter: 40 }, clock: () => clock });
  [zhang, li] = office.ids;
});
afterEach(() => office.service.stop());

const textsOf = (value: unknown) =>
  (value as { data: { msgContent: string }[] }).data.map(({ msgContent }) => msgContent);

async function conversationOf(phone: TestPhone) {
  const { value } = await phone.fetch(SESSION_PAGE, { pageNo: 1, pageSize: 10, msgSeq: '0' });
  return (value as { data: Record<string, unknown>[] }).data[0];
}

test('a message is stored once, however often it is sent, and answered with its place', async () => {
  const [from, to] = [await office.phone(zhang), await office.phone(li)];
  office.service.faults.split([3, 1, 7]);

  const fp = from.send(SINGLE_CHAT, textTo({ friendId: li }, '早上好，吃了吗？'));
  const pushed = await to.push(SINGLE_CHAT);
  from.send(SINGLE_CHAT, textTo({ friendId: li }, '早上好，吃了吗？'), fp);

  const { msgSeq } = pushed.fields;
  expect(pushed.fields).toMatchObject({ msgFrom: `${zhang}-4`, msgTo: li, fingerPrint: fp });
  expect(pushed.dataContent).toContain(`"msgSeq":${msgSeq},`);
  for (const place of ['0', msgSeq, '0', msgSeq]) {
    const receipt = await from.next(({ type }) => type === CommandType.RECEIVED);
    expect(receipt).toMatchObject({ dataContent: fp, from: place });
  }
  const { value } = await to.fetch(SESSION_MESSAGE_PAGE, { direction: 'LATEST', friendId: zhang });
  expect(value).toMatchObject({ data: [{ fingerPrint: fp, msgSeq }] });
});

test('a push is repeated until it is acknowledged, also on the next connection and in order', async () => {
  const from = await office.phone(zhang);
  const deaf = await office.phone(li);
  deaf.acknowledges = false;
  for (const text of ['一', '二', '三'])
    await from.ask(SINGLE_CHAT, textTo({ friendId: li }, text));
  const first = await deaf.push(SINGLE_CHAT);
  clock += 1_000;
  await deaf.next(packet => packet.fp === first.fp);
  await deaf.leave();

  const again = await office.phone(li);
  const texts = [];
  for (let at = 0; at < 3; at += 1) texts.push((await again.push(SINGLE_CHAT)).fields.msgContent);
  expect(texts).toEqual(['一', '二', '三']);

  // Answered behind the acknowledgements.
  await again.fetch(SESSION_PAGE, {});
  await again.leave();
  expect((await office.phone(li)).packets).toEqual([]);
});

test.each([
  ['a token of their own', async () => ({ token: 'forged' })],
  // Each is remembered, with all that it misses.
  ['one of few ids', async () => ({ token: await office.token(zhang), device: 12 })],
])('phones must log in, with %s', async (_, given) => {
  const phone = await TestPhone.logIn(office.service.imPort, { userId: zhang, ...(await given()) });
  phone.send(SINGLE_CHAT, textTo({ friendId: li }, '你好'));
  const { fields } = await phone.next(({ type }) => type === ServerCommandType.ERROR);
  // Without a fingerprint: the phone keeps the message for after the login.
  expect(fields).toEqual({ errorCode: 301, errorMsg: '请先登录' });
});

test('of more phones than anybody has, the oldest goes', async () => {
  const oldest = await office.phone(zhang);
  // biome-ignore lint/complexity/useLiteralKeys: a phone doesn't tell that it was cut off
  const cut = once(oldest['socket'], 'close');
  for (let count = 0; count < 20; count += 1) await office.phone(zhang);
  await cut;
});

test.each([
  ['commands', { type: CommandType.COMMON_DATA }],
  ['receipts', { type: CommandType.RECEIVED, fp: '1' }],
])('%s that one phone sends at once leave the others their turn', async (_, packet) => {
  const [busy, other] = [await office.phone(zhang), await office.phone(li)];
  let taken = 0;
  office.service.faults.onPacket((_, { direction, userId }) => {
    if (direction === 'out' || userId !== zhang) return undefined;
    taken += 1;
    for (const end = performance.now() + 20; performance.now() < end; );
    return undefined;
  });
  for (let count = 0; count < 20; count += 1) busy.write(packet);
  while (taken < 2) await wait(1);
  await other.fetch(SESSION_PAGE, {});
  expect(taken).toBeLessThan(10);
});

test('who does not read is not answered without end', async () => {
  const phone = await office.phone(zhang);
  const to = { friendId: 'bot_file' };
  for (let count = 0; count < 3; count++) {
    office.service.context.im.post({ from: zhang, to, content: '字'.repeat(400_000) });
  }
  let answers = 0;
  office.service.faults.onPacket(({ typeu }, { direction }) => {
    if (direction === 'out' && typeu === SESSION_MESSAGE_PAGE) answers += 1;
    return undefined;
  });
  // biome-ignore lint/complexity/useLiteralKeys: no phone but this one stops reading
  const socket = phone['socket'].pause();
  for (let count = 0; count < 12; count++) phone.send(SESSION_MESSAGE_PAGE, to);
  for (let before = -1; before < answers; await wait(300)) before = answers;
  expect(answers).toBeLessThan(12);
  // Taking so much apart would keep a busy machine for long.
  socket.removeAllListeners('data').resume();
  while (answers < 12) await wait(20);
});

test('messages go to friends only, and only in the own name', async () => {
  const [phone, other] = [await office.phone(zhang), await office.phone(li)];
  const stranger = office.service.context.accounts.byPhone('13800000005')?.id ?? '';
  expect(await phone.ask(SINGLE_CHAT, textTo({ friendId: stranger }, '你好'))).toMatch(
    '不是你的好友',
  );

  await other.ask(TypeuEnum.FRIEND_TO_BLACK_LIST, { name: [zhang] });
  expect(await phone.ask(SINGLE_CHAT, textTo({ friendId: li }, '你好'))).toMatch('拒收');

  const packet = { type: CommandType.COMMON_DATA, typeu: SINGLE_CHAT, fp: 'forged', QoS: true };
  phone.write({ ...packet, from: `${li}-4`, dataContent: '{}' });
  const { fields } = await phone.next(({ type }) => type === ServerCommandType.ERROR);
  expect(fields).toMatchObject({ fp: 'forged', errorMsg: '发送者与登录用户不符' });
});

test.each<[string, Record<string, string | number>]>([
  ['a huge extra', { ext: JSON.stringify({ address: 'x'.repeat(500_000) }) }],
  ['a deep extra', { ext: `{"a":${'['.repeat(9_000)}${']'.repeat(9_000)}}` }],
  ['a huge fingerprint', { fp: 'x'.repeat(1_000) }],
  ['an empty fingerprint', { fp: '' }],
  ['a huge kind', { msgType: 1e18 }],
  ['the kind of a notice', { msgType: 5 }],
  ['the card of a call', { msgType: 6, ext: '{"customType":5}' }],
  ['the card of no invitation', { msgType: 6, ext: '{"customType":4,"title":"安全中心"}' }],
  ['a card that nobody knows', { msgType: 6, ext: '{"customType":99}' }],
  ['such a card, encoded twice', { msgType: 6, ext: JSON.stringify('{"customType":"2"}') }],
  ['such a card behind its content', { msgType: 6, msgContent: '__MSG_EXT__{"customType":0}' }],
])('a message with %s is refused', async (_, { fp = 'fp', ...change }) => {
  const phone = await office.phone(zhang);
  const message = { ...textTo({ friendId: li }, '你好'), ...change };
  expect(await phone.ask(SINGLE_CHAT, message, String(fp))).toBeDefined();
  expect(await conversationOf(phone)).toBeUndefined();
});

test('long messages make short pages, and a push that no frame holds is left out', async () => {
  await office.service.stop();
  office = await openOffice({ log: () => {} });
  [zhang, li] = office.ids;
  const { im } = office.service.context;
  const content = '长'.repeat(499_000);
  for (let count = 0; count < 12; count += 1)
    im.post({ from: zhang, to: { friendId: li }, content });
  const phone = await office.phone(li);

  im.send([li], TypeuEnum.FRIEND_APPLY, 'x'.repeat(17_000_000));

  const { value } = await phone.fetch(SESSION_MESSAGE_PAGE, { friendId: zhang });
  expect(textsOf(value)).toHaveLength(3);
  expect(value).toMatchObject({ hasMoreBefore: true });
  expect(String((await conversationOf(phone))?.content).length).toBeLessThan(1_000);
});

test('conversations are listed without going through their last messages', async () => {
  const { im } = office.service.context;
  const content = '**重要** [文件](a.cn) '.repeat(25_000);
  const extra = JSON.stringify({ duration: 3, parts: Array(50_000).fill({}) });
  for (const friendId of office.ids.slice(1)) {
    im.post({ from: zhang, to: { friendId }, kind: MsgTypeCode.markdown, content, ext: extra });
  }
  const phone = await office.phone(zhang);
  const timeOf = async (act: () => unknown) => {
    const start = performance.now();
    await act();
    return performance.now() - start;
  };
  const whole = { content, extra, msgType: MsgTypeCode.markdown };
  const times = [];
  for (let count = 0; count < 5; count += 1) times.push(await timeOf(() => conversationOf(phone)));
  expect(Math.min(...times)).toBeLessThan(await timeOf(() => formatSessionPreview(whole)));
});

test('deleting an old message does not open a group again to who was removed from it', async () => {
  const { context } = office.service;
  const groups = groupsOf(context);
  const groupId = groups.create('项目组', zhang);
  for (const id of [zhang, li]) groups.addMember(groupId, id);
  context.im.post({ from: zhang, to: { groupId }, content: '欢迎' });
  context.im.post({ from: li, to: { groupId }, content: '大家好', fingerprint: 'own' });
  groups.removeMember(groupId, li);
  context.im.post({ from: zhang, to: { groupId }, content: '秘密' });

  await office.request(li, '/message/deleteMessage?fingerPrint=own', {});

  const { value } = await (await office.phone(li)).fetch(SESSION_MESSAGE_PAGE, { groupId });
  expect(textsOf(value)).toEqual(['欢迎']);
});

test('only own messages can be taken back, for two minutes, and nobody can read them again', async () => {
  const [from, to] = [await office.phone(zhang), await office.phone(li)];
  to.acknowledges = false;
  for (const fp of ['early', 'late']) await from.ask(SINGLE_CHAT, textTo({ friendId: li }, fp), fp);

  expect(await to.ask(MESSAGE_RECALL, { fp: 'early' })).toMatch('只能撤回自己');
  clock += 120_000;
  expect(await from.ask(MESSAGE_RECALL, { fp: 'early' })).toBeUndefined();
  clock += 60_000;
  expect(await from.ask(MESSAGE_RECALL, { fp: 'late' })).toMatch('2分钟');

  await to.leave();
  const back = await office.phone(li);
  expect((await back.push(MESSAGE_RECALL)).fields).toEqual({ fp: 'early' });
  expect(back.packets.map(({ fields }) => fields.msgContent)).toEqual(['late']);
  const { value } = await back.fetch(SESSION_MESSAGE_PAGE, {
    direction: 'LATEST',
    friendId: zhang,
  });
  expect(textsOf(value)).toEqual(['', 'late']);
});

test('history comes in pages, also empty ones; own deleted messages stay away from oneself', async () => {
  const phone = await office.phone(zhang);
  for (const text of ['1', '2', '3', '4', '5']) {
    await phone.ask(SINGLE_CHAT, textTo({ friendId: li }, text), `fp ${text}`);
  }
  const page = async (request: object, reader = phone, friendId = li) =>
    (await reader.fetch(SESSION_MESSAGE_PAGE, { friendId, limit: 2, ...request })).value;

  const newest = await page({ direction: 'LATEST' });
  expect(newest).toMatchObject({ direction: 'LATEST', friendId: li, hasMoreBefore: true });
  const { oldestMsgSeq } = newest as { oldestMsgSeq: string };
  const before = await page({ direction: 'BEFORE', cursorMsgSeq: oldestMsgSeq });
  const after = await page({ direction: 'AFTER', cursorMsgSeq: oldestMsgSeq });
  expect([newest, before, after].map(textsOf)).toEqual([['4', '5'], ['2', '3'], ['5']]);
  expect(after).toMatchObject({ hasMoreAfter: false });
  expect(await page({ direction: 'BEFORE', cursorMsgSeq: '1' })).toEqual({
    data: [],
    direction: 'BEFORE',
    friendId: li,
    hasMoreBefore: false,
    hasMoreAfter: true,
  });

  await office.request(zhang, '/message/deleteMessage?fingerPrint=fp%205', {});
  expect(textsOf(await page({ direction: 'LATEST' }))).toEqual(['3', '4']);
  expect(await conversationOf(phone)).toMatchObject({ content: '4' });
  const friend = await office.phone(li);
  expect(textsOf(await page({ direction: 'LATEST' }, friend, zhang))).toEqual(['4', '5']);
});

test('unread messages are counted from the read position, on every phone', async () => {
  const from = await office.phone(zhang);
  const [phone, tablet] = [await office.phone(li), await office.phone(li, 3)];
  for (const text of ['一', '二', '三'])
    await from.ask(SINGLE_CHAT, textTo({ friendId: li }, text));
  const { msgSeq } = (await phone.push(SINGLE_CHAT)).fields;
  expect(await conversationOf(phone)).toMatchObject({
    friendId: zhang,
    content: '三',
    unreadNum: 3,
  });

  phone.send(SESSION_READ_SYNC, { friendId: zhang, readMsgSeq: msgSeq, operationId: 'read' });
  expect((await phone.push(SYNC_COMMAND_ACK)).fields).toEqual({ operationId: 'read' });
  await tablet.push(SESSION_READ_SYNC);
  expect(await conversationOf(tablet)).toMatchObject({ unreadNum: 2, readMsgSeq: msgSeq });

  const beyondAll = '8'.repeat(19);
  await phone.ask(SESSION_READ_SYNC, { friendId: zhang, readMsgSeq: beyondAll });
  await from.ask(SINGLE_CHAT, textTo({ friendId: li }, '四'));
  expect(await conversationOf(phone)).toMatchObject({ unreadNum: 1 });
});

test('a repeated decision does not undo a newer one; a deleted conversation returns with a message', async () => {
  const [from, phone] = [await office.phone(zhang), await office.phone(li)];
  await from.ask(SINGLE_CHAT, textTo({ friendId: li }, '一'));
  const pin = { friendId: zhang, top: 1, operationId: 'pin' };
  await phone.ask(SESSION_PREF_SYNC, pin);
  await phone.ask(SESSION_PREF_SYNC, { friendId: zhang, top: 0, operationId: 'unpin' });
  await phone.ask(SESSION_PREF_SYNC, pin);
  expect(await conversationOf(phone)).toMatchObject({ top: 0, prefVersion: 2 });

  await phone.ask(SESSION_DELETE_SYNC, { friendId: zhang, operationId: 'delete' });
  expect(await conversationOf(phone)).toBeUndefined();
  await from.ask(SINGLE_CHAT, textTo({ friendId: li }, '二'));
  expect(await conversationOf(phone)).toMatchObject({ content: '二', unreadNum: 1 });
});

test('who is not connected gets a notification under their own name for the friend, unless the conversation is muted', async () => {
  const notify = jest.spyOn(office.service.context.push, 'notify');
  await office.request(li, '/friend/editFriendRemark', { friendId: zhang, remark: '老张' });
  const [from, to] = [await office.phone(zhang), await office.phone(li)];
  await from.ask(SINGLE_CHAT, textTo({ friendId: li }, '在线'));
  await to.leave();
  await from.ask(SINGLE_CHAT, textTo({ friendId: li }, `离线${emojiMarker('1f634')}`));
  const back = await office.phone(li);
  await back.ask(SESSION_PREF_SYNC, { friendId: zhang, mute: 1 });
  await back.leave();
  await from.ask(SINGLE_CHAT, textTo({ friendId: li }, '免打扰'));

  expect(notify.mock.calls).toEqual([
    [
      li,
      {
        title: '老张',
        content: '离线😴',
        extras: { type: 'chat', conversationId: zhang, senderName: '老张', isGroup: 'false' },
      },
    ],
  ]);
});

test('the notification of a group has the name that the person has given it', async () => {
  const { context } = office.service;
  const groups = groupsOf(context);
  const groupId = groups.create('项目组', zhang);
  for (const id of [zhang, li]) groups.addMember(groupId, id);
  const write = () => context.im.post({ from: zhang, to: { groupId }, content: '三点开会' });
  write();
  const phone = await office.phone(li);
  const { id } = (await conversationOf(phone)) ?? {};
  await office.request(li, `/session/editSessionRemark?id=${id}&remark=周会`);
  // The name shows on their other phones at once.
  await phone.push(TypeuEnum.FRIEND_HANDLE);
  await phone.leave();

  const notify = jest.spyOn(context.push, 'notify');
  write();
  expect(notify).toHaveBeenCalledWith(li, expect.objectContaining({ title: '周会' }));
});

test('a new service has weeks of conversation to show', async () => {
  await office.service.stop();
  office = await openOffice({ seed: 'people and conversations' });
  const [person, colleague] = office.ids;
  const phone = await office.phone(person);
  const { value } = await phone.fetch(SESSION_PAGE, { pageNo: 1, pageSize: 50, msgSeq: '0' });
  expect(value).toMatchObject({
    data: expect.arrayContaining([
      expect.objectContaining({ nickname: '项目组', unreadNum: 2 }),
      expect.objectContaining({ nickname: '李娜', unreadNum: 0 }),
    ]),
  });

  const request = { direction: 'LATEST', limit: 200, friendId: colleague };
  const history = (await phone.fetch(SESSION_MESSAGE_PAGE, request)).value;
  expect(history).toMatchObject({ hasMoreBefore: true });
  const times = (history as { data: { sendTime: number }[] }).data.map(({ sendTime }) => sendTime);
  expect(times).toEqual(times.toSorted());
  expect(times.at(-1)).toBeLessThan(Date.now());
});
