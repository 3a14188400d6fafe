/** Friends and customer service: what happens between two. */

import { asFields, type Fields } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import { anEvent } from '../../src/schedules/testEvent';
import { friendshipsOf } from '../friends/friendships';
import { groupsOf } from '../groups/groups';
import { openOffice, type TestOffice } from '../testing/office';
import { type TestPhone, textTo } from '../testing/testPhone';

const { SINGLE_CHAT, FRIEND_APPLY, FRIEND_HANDLE, CS_SESSION_STATE } = TypeuEnum;

let office: TestOffice;
let zhang: string;
let li: string;
let from: TestPhone;
let to: TestPhone;

beforeEach(async () => {
  office = await openOffice();
  [zhang, li] = office.ids;
  [from, to] = [await office.phone(zhang), await office.phone(li)];
});
afterEach(() => office.service.stop());

test('friends part, ask again and are friends again; asking lifts a block', async () => {
  await from.ask(TypeuEnum.FRIEND_TO_BLACK_LIST, { name: [li] });
  await from.ask(TypeuEnum.FRIEND_DELETE, { username: li });
  const profile = await office.request(zhang, `/friend/getFriendBasicProfile?username=${li}`);
  expect(profile.value).toMatchObject({ isFriend: false, isBlocked: true });
  expect((await to.push(TypeuEnum.FRIEND_DELETE)).fields).toEqual({ userId: zhang });
  expect(await from.ask(SINGLE_CHAT, textTo({ friendId: li }, '在吗'))).toMatch('不是你的好友');

  await from.ask(FRIEND_APPLY, { username: li, message: '我是张伟', groupId: null, ext: null });
  await to.push(FRIEND_APPLY);
  expect((await office.request(li, '/friend/getFriendApplyCount')).value).toBe(1);
  const { value } = await office.request(li, '/friend/getFriendApplyPage', { pageNo: 1 });
  expect(value).toMatchObject({ data: [{ userId: zhang, message: '我是张伟', status: 0 }] });

  await to.ask(FRIEND_HANDLE, { username: zhang, status: 1 });
  await from.push(FRIEND_HANDLE);
  expect(await to.ask(FRIEND_HANDLE, { username: zhang, status: 2 })).toMatch('已处理');
  expect(await from.ask(SINGLE_CHAT, textTo({ friendId: li }, '好久不见'))).toBeUndefined();
  expect(await to.ask(SINGLE_CHAT, textTo({ friendId: zhang }, '是啊'))).toBeUndefined();
});

test('an application waits only as long as there is something to answer', async () => {
  const { accounts } = office.service.context;
  const friendships = friendshipsOf(office.service.context);
  const [friend, closed, blocked, blocking, waiting] = [1, 2, 3, 4, 5].map(at => {
    const { id } = accounts.create({ phone: `1390000000${at}`, nickname: '新人' });
    const application = { message: '', customerStatus: 0, tenantId: null };
    friendships.apply({ ...application, applicant: id, receiver: li });
    return id;
  }) as [string, string, string, string, string];
  // They have met by chance.
  friendships.befriend(li, friend);
  accounts.change(closed, { phone: '' });
  friendships.setBlocked(li, blocked, true);
  friendships.setBlocked(blocking, li, true);

  expect((await office.request(li, '/friend/getFriendApplyCount')).value).toBe(1);
  const { value } = await office.request(li, '/friend/getFriendApplyPage', { pageNo: 1 });
  expect(value).toMatchObject({
    data: [
      { userId: waiting, status: 0 },
      { userId: friend, status: 1 },
    ],
  });
  // From a phone whose list is older.
  expect(await to.ask(FRIEND_HANDLE, { username: blocking, status: 1 })).toMatch('拒绝了你');
  expect(friendships.areFriends(li, blocking)).toBe(false);
});

test('who is blocked reaches the other by no way', async () => {
  const { push, im } = office.service.context;
  const groups = groupsOf(office.service.context);
  const [shared, lis] = [groups.create('同事', zhang), groups.create('李娜的群', li)];
  for (const id of [zhang, li]) groups.addMember(shared, id);
  groups.addMember(lis, li);
  const task = { title: '现在回我', assigneeId: li };
  const { value } = await office.request(zhang, '/task', task);
  const followed = { title: '周报', assigneeId: zhang, followerIds: [li] };
  const { value: wangs } = await office.request(office.ids[2], '/task', followed);
  await to.ask(TypeuEnum.FRIEND_TO_BLACK_LIST, { name: [zhang] });

  const notify = jest.spyOn(push, 'notify');
  const send = jest.spyOn(im, 'send');
  const call = { callId: 'call', calleeId: li, callMode: 'group', groupId: shared };
  expect([
    await from.ask(SINGLE_CHAT, textTo({ friendId: li }, '在吗')),
    await from.ask(FRIEND_APPLY, { username: li }),
    await from.ask(TypeuEnum.CREATE_GROUP, { group: { groupName: '进来', members: [li] } }),
    await from.ask(TypeuEnum.JOIN_GROUP, { groupId: lis, message: '在吗' }),
    (await office.request(zhang, '/task', task)).message,
    (await office.request(zhang, '/task', { title: '看我', followerIds: [li] })).message,
    (await office.request(zhang, '/schedules', { ...anEvent(), attendeeUserIds: [li] })).message,
  ]).toEqual(['消息已被对方拒收', '对方拒绝了你的申请', ...Array(5).fill('李娜拒绝了你的请求')]);
  expect(await from.ask(TypeuEnum.CALL_INVITE, call)).toBeUndefined();
  expect((await from.push(TypeuEnum.CALL_REJECT)).fields).toMatchObject({ reason: 'offline' });

  // What she took part in before stays, also when he changes it.
  const change = { title: '马上', version: 1 };
  const { id } = value as Fields;
  expect((await office.request(zhang, `/task/${id}`, change, 'PUT')).message).toBe('成功');
  const handOver = { assigneeId: li, version: 1 };
  const path = `/task/${asFields(wangs).id}`;
  expect((await office.request(zhang, path, handOver, 'PUT')).message).toBe('成功');
  expect(notify).not.toHaveBeenCalled();
  const rung = send.mock.calls.filter(([, typeu]) => typeu === TypeuEnum.CALL_INVITE);
  expect(rung).toEqual([]);

  for (const _ of ['once', 'again']) await from.ask(TypeuEnum.FRIEND_DELETE, { username: li });
  const parted = send.mock.calls.filter(([[id], typeu]) => {
    return id === li && typeu === TypeuEnum.FRIEND_DELETE;
  });
  expect(parted).toHaveLength(1);
});

test('the friend list is paged and searched, and keeps remark and star', async () => {
  await office.request(zhang, '/friend/editFriendRemark', { friendId: li, remark: '设计师' });
  await office.request(zhang, `/friend/editFriendStarTag?friendId=${li}&starMark=1`);
  const page = async (body: object) =>
    (await office.request(zhang, '/friend/getFriendPage', body)).value as Fields;

  expect(await page({ pageNo: 2, pageSize: 2 })).toMatchObject({ data: [{}], total: 3 });
  expect(await page({ pageNo: 1, keyword: '设计' })).toMatchObject({
    data: [{ friendId: li, nickname: '李娜', remark: '设计师', starMark: 1, status: 1 }],
    total: 1,
  });
  const stranger = await office.request(zhang, '/friend/searchFriend?keyword=13800000005');
  const { username } = stranger.value as Fields;
  const profile = await office.request(
    zhang,
    `/friend/getFriendBasicProfile?username=${username}&channelId=1`,
  );
  expect(profile.value).toMatchObject({ id: username, nickname: '陈静', isFriend: false });
  expect([stranger.value, profile.value]).toMatchObject([{ realName: '' }, { realName: '' }]);
});

test('what somebody decides about a friend is read by their other phone at once', async () => {
  const other = await office.phone(zhang, 2);
  await office.request(zhang, '/friend/editFriendRemark', { friendId: li, remark: '设计师' });
  await other.push(FRIEND_HANDLE);
  await office.request(zhang, `/friend/editFriendStarTag?friendId=${li}&starMark=1`);
  await other.push(FRIEND_HANDLE);
  await from.ask(TypeuEnum.FRIEND_TO_BLACK_LIST, { name: [li] });
  await other.push(FRIEND_HANDLE);
});

test('a stranger learns a phone number only by searching for it', async () => {
  const found = async (query: string) => (await office.request(li, `/friend/${query}`)).value;
  const { qrcode } = (await office.request(zhang, '/user/getMyQrcode')).value as Fields;
  const hashId = String(qrcode).replace('vey://user/', '');

  expect(await found(`getUserByHashId?hashid=${BigInt(zhang).toString(36)}`)).toBeNull();
  for (const query of [`getUserByHashId?hashid=${hashId}`, 'searchFriend?keyword=ZhangWei']) {
    expect(await found(query)).toMatchObject({ username: zhang, phone: '' });
  }
  expect(await found('searchFriend?keyword=13800000001')).toMatchObject({ phone: '13800000001' });
});

test("nobody finds out whose all numbers are, and friends' profiles still open", async () => {
  const ways = ['searchFriend?keyword', 'getFriendByPhone?phone', 'getFriendBasicProfile?phone'];
  const lookUp = (number: number) =>
    office.request(li, `/friend/${ways[number % 3]}=${13_800_000_000 + number}`);
  const replies = await Promise.all(Array.from({ length: 303 }, (_, number) => lookUp(number)));
  expect(replies.filter(({ code }) => code === '000429')).toHaveLength(3);
  const profile = await office.request(li, `/friend/getFriendBasicProfile?username=${zhang}`);
  expect(profile.value).toMatchObject({ realName: '张伟' });
});

test('customer service answers, hands over to a person and asks for a rating', async () => {
  const { value } = await office.request(zhang, '/cs/entry', {});
  const { sessionId, botUsername } = value as Fields;
  expect((await from.push(SINGLE_CHAT)).fields).toMatchObject({ msgFrom: botUsername });
  await from.ask(SINGLE_CHAT, textTo({ friendId: String(botUsername) }, '怎么撤回消息？'));
  expect((await from.push(SINGLE_CHAT)).fields.msgContent).toMatch('两分钟内');

  expect((await office.request(zhang, '/cs/handoff', {})).value).toMatchObject({
    status: 'WAITING',
  });
  for (const _ of ['BOT', 'WAITING']) await from.push(CS_SESSION_STATE);
  const arrived = await from.next(({ typeu }) => typeu === CS_SESSION_STATE);
  expect(arrived.fields.value).toMatchObject({ sessionId, status: 'AGENT', agentName: '小满' });

  await office.request(zhang, '/cs/close', { sessionId });
  const card = await from.next(({ fields }) => fields.msgType === 6);
  expect(JSON.parse(String(card.fields.ext))).toMatchObject({
    customType: 10,
    csSessionId: sessionId,
  });
  await office.request(zhang, '/cs/rate', { sessionId, rating: 5 });
  expect(await office.request(zhang, '/cs/rate', { sessionId, rating: 1 })).toMatchObject({
    message: '您已评价过本次服务',
  });
  expect((await office.request(zhang, `/cs/session/${sessionId}`)).value).toMatchObject({
    status: 'CLOSED',
    rating: 5,
  });
  expect((await office.request(li, `/cs/session/${sessionId}`)).code).not.toBe('000000');
});
