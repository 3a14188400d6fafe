import { setTimeout as wait } from 'node:timers/promises';
import { asFields } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import { groupsOf } from '../groups/groups';
import { openOffice, type TestOffice } from '../testing/office';
import type { TestPhone } from '../testing/testPhone';
import { frameOf, TestSocket } from '../testing/testSocket';

const { CALL_INVITE, CALL_ACCEPT, CALL_REJECT, CALL_HANGUP, CALL_CANCEL } = TypeuEnum;
const { SINGLE_CHAT, GROUP_CHAT, SESSION_PAGE } = TypeuEnum;

let office: TestOffice;
let zhang: string;
let li: string;
let wang: string;
let liu: string;
let from: TestPhone;
let to: TestPhone;

beforeEach(async () => {
  office = await openOffice();
  [zhang, li, wang, liu] = office.ids;
  [from, to] = [await office.phone(zhang), await office.phone(li)];
});
afterEach(() => office.service.stop());

const callId = 'call';
const resultOf = async (phone: TestPhone, typeu = SINGLE_CHAT) =>
  JSON.parse(String((await phone.push(typeu)).fields.ext));

const relayOf = async (userId: string, tokenOf = userId) =>
  TestSocket.open(
    office,
    `/voice/call/${callId}?userId=${userId}&token=${await office.token(tokenOf)}`,
  );

async function ringGroup(): Promise<string> {
  const groups = groupsOf(office.service.context);
  const groupId = groups.create('四个人', zhang);
  for (const id of office.ids) groups.addMember(groupId, id);
  const calleeIds = [li, wang, liu];
  for (const calleeId of calleeIds) {
    await from.ask(CALL_INVITE, { callId, callMode: 'group', groupId, calleeIds, calleeId });
  }
  return groupId;
}

test('a phone whose socket breaks has hung up, unless it comes back in time', async () => {
  await from.ask(CALL_INVITE, { callId, calleeId: li });
  await to.ask(CALL_ACCEPT, { callId });
  const [caller, first] = [await relayOf(zhang), await relayOf(li)];
  first.breakOff();
  // Longer than a socket that was closed is waited for.
  await wait(2500);
  const second = await relayOf(li);
  caller.speak(frameOf(7));
  await second.hears(7);

  second.breakOff();
  const { fields } = await from.next(({ typeu }) => typeu === CALL_HANGUP);
  expect(fields).toMatchObject({ callId, senderId: li });
});

test('a group call rings members only, in the name of who really calls', async () => {
  const groups = groupsOf(office.service.context);
  const groupId = groups.create('一个人', zhang);
  groups.addMember(groupId, zhang);
  const forged = { callerId: office.ids[2], callerName: '王芳', groupName: '项目组' };
  const call = { callId: 'call', callMode: 'group', groupId, calleeId: li, ...forged };
  expect(await from.ask(CALL_INVITE, call)).toBe('对方不在该群聊中');

  groups.addMember(groupId, li);
  const forever = Number.MAX_SAFE_INTEGER;
  groups.setMutedUntil(groupId, li, forever);
  const ringing = { callId: 'other', callMode: 'group', groupId, calleeId: zhang };
  expect(await to.ask(CALL_INVITE, ringing)).toBe('你已被禁言');
  await from.ask(CALL_INVITE, call);
  expect((await to.push(CALL_INVITE)).fields).toMatchObject({
    callerId: zhang,
    callerName: '张伟',
    groupName: '一个人',
  });
});

/** Signals after the invitation: who sends what; and what the callee's conversation says afterwards. */
test.each<[string, [TypeuEnum, 'caller' | 'callee', object?][], object, unread: 0 | 1]>([
  [
    'a call that took place',
    [
      [CALL_ACCEPT, 'callee'],
      [CALL_HANGUP, 'caller', { duration: 65 }],
    ],
    { result: 'completed', duration: 65 },
    0,
  ],
  ['a call declined', [[CALL_REJECT, 'callee', { reason: 'decline' }]], { result: 'declined' }, 0],
  ['a call taken back', [[CALL_HANGUP, 'caller', { duration: 0 }]], { result: 'cancelled' }, 1],
  ['a call unheard', [[CALL_CANCEL, 'caller']], { result: 'no_answer' }, 1],
])('%s', async (_, signals, result, unreadNum) => {
  const call = {
    callId: 'call',
    callerId: zhang,
    calleeId: li,
    callMode: 'single',
    callType: 'audio',
  };
  await from.ask(CALL_INVITE, call);
  expect((await to.push(CALL_INVITE)).fields).toMatchObject(call);
  for (const [typeu, who, payload] of signals) {
    const [sender, receiver] = who === 'caller' ? [from, to] : [to, from];
    const signal = { callId: 'call', senderId: who === 'caller' ? zhang : li, ...payload };
    await sender.ask(typeu, signal);
    expect((await receiver.push(typeu)).fields).toMatchObject(signal);
  }
  const { msgType, ext } = (await to.push(SINGLE_CHAT)).fields;
  expect(msgType).toBe(6);
  expect(JSON.parse(String(ext))).toMatchObject({ customType: 5, callType: 'audio', ...result });
  const { value } = await to.fetch(SESSION_PAGE, { pageNo: 1, pageSize: 1, msgSeq: '0' });
  expect(asFields(value).data).toMatchObject([{ unreadNum }]);
});

test('for somebody who is not connected the service answers', async () => {
  await from.ask(CALL_INVITE, { callId, calleeId: wang });
  expect((await from.push(CALL_REJECT)).fields).toMatchObject({
    senderId: wang,
    reason: 'offline',
  });
  expect(await resultOf(from)).toMatchObject({ result: 'offline' });
});

test('a group call outlives a refusal, and ends for everybody with its caller', async () => {
  const [declines, waits] = [await office.phone(wang), await office.phone(liu)];
  await ringGroup();
  await declines.ask(CALL_REJECT, { callId, senderId: li, reason: 'decline' });
  expect((await from.push(CALL_REJECT)).fields.senderId).toBe(wang);
  expect(await to.ask(CALL_ACCEPT, { callId })).toBeUndefined();

  await from.ask(CALL_HANGUP, { callId, duration: 9 });
  expect((await to.push(CALL_HANGUP)).fields).toMatchObject({ senderId: zhang, duration: 9 });
  await waits.push(CALL_CANCEL);
  expect(await waits.ask(CALL_ACCEPT, { callId })).toBe('通话已结束');
  expect(await resultOf(to, GROUP_CHAT)).toMatchObject({ result: 'completed' });
});

test('who leaves the group leaves its call, whether it still rings or they talk', async () => {
  const rings = await office.phone(wang);
  const groupId = await ringGroup();
  await to.ask(CALL_ACCEPT, { callId });
  const talks = await relayOf(li);
  await from.ask(TypeuEnum.REMOVE_SINGLE_GROUP_MEMBER, { groupId, usernames: [li, wang] });
  await rings.push(CALL_CANCEL);
  expect(await rings.ask(CALL_ACCEPT, { callId })).toBe('通话已结束');
  expect(await talks.refusal).toBe('通话已结束');
});

test('a group that is dissolved ends its call, and all hear of it', async () => {
  const groupId = await ringGroup();
  await to.ask(CALL_ACCEPT, { callId });
  expect(await from.ask(TypeuEnum.DISSOLVE_GROUP, { groupId })).toBeUndefined();
  await to.push(CALL_HANGUP);
  await to.push(TypeuEnum.DISSOLVE_GROUP);
});

test('the relay admits only who has placed or answered the call, under their own name', async () => {
  await from.ask(CALL_INVITE, { callId, calleeId: li });
  const refused = [await relayOf(li), await relayOf(wang), await relayOf(zhang, wang)];
  const reasons = await Promise.all(refused.map(socket => socket.refusal));
  expect(reasons).toEqual(['通话已结束', '通话已结束', '登录已失效']);
});

test('each of three hears the two others, never louder than a sample can be', async () => {
  const third = await office.phone(wang);
  await ringGroup();
  for (const phone of [to, third]) await phone.ask(CALL_ACCEPT, { callId });
  const sockets = [await relayOf(zhang), await relayOf(li), await relayOf(wang)];
  const levels = [1, 20_000, 30_000];
  const talking = setInterval(() => {
    for (const [index, socket] of sockets.entries()) socket.speak(frameOf(levels[index] ?? 0));
  }, 10);
  const heard = [32_767, 30_001, 20_001];
  await Promise.all(sockets.map((socket, index) => socket.hears(heard[index]))).finally(() =>
    clearInterval(talking),
  );
});

test('a phone that vanishes has hung up, and the sockets of its call are closed', async () => {
  await from.ask(CALL_INVITE, { callId, calleeId: li });
  await to.ask(CALL_ACCEPT, { callId });
  const [caller, callee] = [await relayOf(zhang), await relayOf(li)];
  caller.speak(frameOf(7));
  await callee.hears(7);

  caller.close();
  await to.next(({ typeu }) => typeu === CALL_HANGUP);
  expect(await callee.refusal).toBe('通话已结束');
  expect(await resultOf(to)).toMatchObject({ result: 'completed' });
});

async function roomOf(userId: string, signedFor = userId) {
  const { userSig } = asFields((await office.request(signedFor, '/rtc/config')).value);
  return TestSocket.open(office, `/rtc/room/${callId}?userId=${userId}&userSig=${userSig}`);
}

test.each([
  ['audio', relayOf],
  ['video', roomOf],
])('a caller who vanishes before the answer has cancelled the %s call', async (callType, enter) => {
  await from.ask(CALL_INVITE, { callId, calleeId: li, callType });
  (await enter(zhang)).close();
  await to.next(({ typeu }) => typeu === CALL_CANCEL);
  expect(await resultOf(to)).toMatchObject({ result: 'no_answer' });
});

test('a caller who has gone when the answer comes leaves nobody waiting', async () => {
  await from.ask(CALL_INVITE, { callId, calleeId: li, callType: 'video' });
  (await roomOf(zhang)).close();
  await to.ask(CALL_ACCEPT, { callId });
  await to.next(({ typeu }) => typeu === CALL_HANGUP);
});

test('a video room takes its own people, each with their own signature', async () => {
  await from.ask(CALL_INVITE, { callId, calleeId: li, callType: 'video' });
  await to.ask(CALL_ACCEPT, { callId });
  expect(await (await roomOf(li, wang)).refusal).toBe('凭证无效');
  expect(await (await roomOf(wang)).refusal).toBe('通话已结束');

  const [first, second] = [await roomOf(li), await roomOf(zhang)];
  for (const socket of [first, second]) socket.tell({ type: 'ready' });
  expect([await first.next('peer'), await second.next('peer')]).toMatchObject([
    { offer: false },
    { offer: true },
  ]);

  // Which signs out all phones.
  await office.request(li, '/user/closeUser');
  expect(await first.refusal).toBe('凭证无效');
});
