import { once } from 'node:events';
import { request } from 'node:http';
import { json } from 'node:stream/consumers';
import { asFields, type Fields } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import { companiesOf } from '../accounts/companies';
import { friendshipsOf } from '../friends/friendships';
import { openOffice, type TestOffice } from '../testing/office';
import { type TestPhone, textTo } from '../testing/testPhone';
import { groupsOf as groups } from './groups';

const { GROUP_CHAT, CREATE_GROUP, MODIFY_GROUP, INVITE_TO_GROUP, SET_ADMIN } = TypeuEnum;
const { REMOVE_SINGLE_GROUP_MEMBER } = TypeuEnum;

let office: TestOffice;
let groupId: string;
let people: Record<'owner' | 'admin' | 'member' | 'outsider', string>;
let phones: Record<keyof typeof people, TestPhone>;

const groupsOf = async (userId: string) =>
  (await office.request(userId, '/group/getMyGroupList')).value as Fields[];

beforeEach(async () => {
  office = await openOffice();
  const [owner, admin, member, outsider] = office.ids;
  people = { owner, admin, member, outsider };
  phones = {
    owner: await office.phone(owner),
    admin: await office.phone(admin),
    member: await office.phone(member),
    outsider: await office.phone(outsider),
  };
  const group = { groupName: '周会', members: [admin, member], isPublic: 0, allowInvites: 1 };
  await phones.owner.ask(CREATE_GROUP, { group });
  groupId = String((await groupsOf(owner))[0]?.id);
  await phones.owner.ask(SET_ADMIN, { groupId, username: admin });
});
afterEach(() => office.service.stop());

test('a new group shows in the list of each member, with its roles', async () => {
  const [group] = await groupsOf(people.member);
  expect(group).toMatchObject({ groupName: '周会', owner: people.owner, memberCount: 3 });
  expect((await phones.member.push(GROUP_CHAT)).fields).toMatchObject({
    groupId,
    msgTo: groupId,
    msgType: 5,
    msgContent: '张伟邀请李娜、王芳加入了群聊',
  });
  const { value } = await office.request(people.member, `/group/getGroupMember?groupId=${groupId}`);
  expect(value).toMatchObject([
    { userId: people.owner, isOwner: true, administrator: 0 },
    { userId: people.admin, isOwner: false, administrator: 1, userNickname: '李娜' },
    { userId: people.member, isOwner: false, administrator: 0 },
  ]);
});

test('a new group shows its members’ pictures, but never passes for one of them', async () => {
  const { owner, admin, member } = people;
  const pictureOfNext = async (userId: string) => {
    office.service.context.accounts.change(userId, { avatar: `https://a.cn/${userId}.jpg` });
    const group = { groupName: '新群', members: [admin, member] };
    await phones.owner.ask(CREATE_GROUP, { group });
    return (await groupsOf(owner)).at(-1)?.avatar;
  };
  expect(await pictureOfNext(admin)).toBe('');
  expect(await pictureOfNext(member)).toBe(`https://a.cn/${admin}.jpg,https://a.cn/${member}.jpg`);
  office.service.context.accounts.change(admin, { avatar: 'https://a.cn/new.jpg' });
  const pictures = (await groupsOf(owner)).map(({ avatar }) => avatar);
  expect(pictures).toEqual(['', '', `https://a.cn/new.jpg,https://a.cn/${member}.jpg`]);
});

test('everybody may do what their role allows', async () => {
  const { owner, admin, member, outsider } = people;
  const group = { id: groupId, groupName: '例会' };
  const attempts: [keyof typeof people, TypeuEnum, object, string?][] = [
    ['member', MODIFY_GROUP, { group }, '没有权限进行此操作'],
    ['admin', REMOVE_SINGLE_GROUP_MEMBER, { usernames: [owner] }, '不能移除群主'],
    ['admin', TypeuEnum.REMOVE_ADMIN, { username: admin }, '没有权限进行此操作'],
    ['admin', TypeuEnum.CHANGE_OWNER, { to: member }, '没有权限进行此操作'],
    ['admin', TypeuEnum.DISSOLVE_GROUP, {}, '没有权限进行此操作'],
    ['owner', TypeuEnum.CHANGE_OWNER, { to: outsider }, '对方不在该群聊中'],
    ['owner', TypeuEnum.QUIT_GROUP, {}, '群主请先转让群主或解散群'],
    ['outsider', INVITE_TO_GROUP, { users: [outsider] }, '你不在该群聊中'],
    ['admin', MODIFY_GROUP, { group: { ...group, groupName: '会'.repeat(9_000) } }, '名称过长'],
    ['admin', MODIFY_GROUP, { group: { ...group, avatar: 'file:///a.jpg' } }, '头像地址不正确'],
    [
      'admin',
      MODIFY_GROUP,
      { group: { ...group, announcement: '会'.repeat(1_001) } },
      '群公告最多 1000 字',
    ],
    ['admin', MODIFY_GROUP, { group }],
    ['owner', INVITE_TO_GROUP, { users: [outsider] }],
    ['admin', REMOVE_SINGLE_GROUP_MEMBER, { usernames: [member] }],
    ['admin', TypeuEnum.QUIT_GROUP, {}],
    ['owner', TypeuEnum.CHANGE_OWNER, { to: outsider }],
  ];
  for (const [who, typeu, payload, refusal] of attempts) {
    const answer = await phones[who].ask(typeu, { groupId, ...payload });
    expect([who, TypeuEnum[typeu], answer]).toEqual([who, TypeuEnum[typeu], refusal]);
  }
  expect(await groupsOf(outsider)).toMatchObject([
    { groupName: '例会', owner: outsider, memberCount: 2 },
  ]);
});

test('nobody is brought into any number of groups by one person', async () => {
  const { owner, member } = people;
  const found = () =>
    phones.owner.ask(CREATE_GROUP, { group: { groupName: '新群', members: [member] } });
  const answers = [];
  for (let count = 1; count <= 50; count += 1) answers.push(await found());
  expect(answers.indexOf('今天创建的群聊过多，请明天再试')).toBe(49);

  const { context } = office.service;
  for (let count = 50; count < 300; count += 1) {
    groups(context).addMember(groups(context).create('旧群', owner), member, owner);
  }
  const invitation = { groupId, users: [member, people.outsider] };
  expect(await phones.owner.ask(INVITE_TO_GROUP, invitation)).toBe('你已邀请王芳加入过多群聊');
});

test('a group takes 500 people, and a line about hundreds names the first of them', async () => {
  const { context } = office.service;
  const crowd = Array.from({ length: 500 }, (_, at) => {
    const { id } = context.accounts.create({
      phone: String(13_900_000_000 + at),
      nickname: '新人',
    });
    friendshipsOf(context).befriend(people.owner, id);
    return id;
  });
  const found = (members: readonly string[]) =>
    phones.owner.ask(CREATE_GROUP, { group: { groupName: '全员群', members } });
  expect(await found(crowd)).toBe('群聊最多 500 人，还能加入 499 人');
  expect(await found(crowd.slice(1))).toBeUndefined();
  const line = `张伟邀请${'新人、'.repeat(19)}新人等 499 人加入了群聊`;
  const isLine = ({ fields }: { fields: Fields }) => fields.msgContent === line;
  expect(await phones.owner.next(isLine)).toBeDefined();
});

test('muted members are refused, also when they leave and come back; managers are not', async () => {
  const say = (phone: TestPhone) => phone.ask(GROUP_CHAT, textTo({ groupId }, '大家好'));
  await phones.admin.ask(TypeuEnum.MUTE_USER, {
    groupId,
    usernames: [people.member],
    muteTime: 10,
  });
  expect(await say(phones.member)).toBe('你已被禁言');
  await phones.member.ask(TypeuEnum.QUIT_GROUP, { groupId });
  await phones.owner.ask(INVITE_TO_GROUP, { groupId, users: [people.member] });
  expect(await say(phones.member)).toBe('你已被禁言');
  await phones.admin.ask(TypeuEnum.REMOVE_MUTE_USER, { groupId, usernames: [people.member] });
  expect(await say(phones.member)).toBeUndefined();

  await phones.owner.ask(MODIFY_GROUP, { group: { id: groupId, forbidden: 1 } });
  expect((await phones.member.push(MODIFY_GROUP)).fields).toEqual({
    group: { id: groupId, forbidden: 1 },
  });
  expect(await say(phones.member)).toMatch('全员禁言');
  expect(await say(phones.admin)).toBeUndefined();
});

test('who was removed keeps what was said until then, and hears nothing more', async () => {
  await phones.owner.ask(GROUP_CHAT, textTo({ groupId }, '之前'));
  const removal = { groupId, usernames: [people.member] };
  await phones.owner.ask(REMOVE_SINGLE_GROUP_MEMBER, removal);
  await phones.owner.ask(GROUP_CHAT, textTo({ groupId }, '之后'));

  const { fields } = await phones.member.push(REMOVE_SINGLE_GROUP_MEMBER);
  expect(fields).toEqual({ groupId, users: [people.member] });
  const request = { direction: 'LATEST', limit: 10, groupId };
  const { value } = await phones.member.fetch(TypeuEnum.SESSION_MESSAGE_PAGE, request);
  const texts = (asFields(value).data as Fields[]).map(({ msgContent }) => msgContent);
  expect(texts.slice(-2)).toEqual(['之前', '张伟将王芳移出了群聊']);
  expect(await phones.member.ask(GROUP_CHAT, textTo({ groupId }, '我还在吗'))).toMatch(
    '不在该群聊',
  );
  expect(await groupsOf(people.member)).toEqual([]);
  await phones.owner.ask(MODIFY_GROUP, { group: { id: groupId, groupName: '裁员名单' } });
  const shownName = async () => {
    const page = { pageNo: 1, pageSize: 10, msgSeq: '0' };
    const { value: list } = await phones.member.fetch(TypeuEnum.SESSION_PAGE, page);
    return (asFields(list).data as Fields[]).map(({ nickname }) => nickname);
  };
  expect(await shownName()).toEqual(['周会']);

  await phones.owner.ask(INVITE_TO_GROUP, { groupId, users: [people.member] });
  await phones.owner.ask(TypeuEnum.DISSOLVE_GROUP, { groupId });
  expect(await shownName()).toEqual(['裁员名单']);
});

test('only what reached a member counts as unread: nothing from before or after', async () => {
  const say = (text: string) => phones.owner.ask(GROUP_CHAT, textTo({ groupId }, text));
  const unreadAfterReading = async (phone: TestPhone) => {
    await phone.ask(TypeuEnum.SESSION_READ_SYNC, { groupId, readMsgSeq: '0' });
    const page = { pageNo: 1, pageSize: 10, msgSeq: '0' };
    const { value } = await phone.fetch(TypeuEnum.SESSION_PAGE, page);
    return (asFields(value).data as Fields[])[0]?.unreadNum;
  };
  await say('之前');
  await phones.owner.ask(INVITE_TO_GROUP, { groupId, users: [people.outsider] });
  await say('之间');
  // The lines that tell of coming and going count too.
  expect(await unreadAfterReading(phones.outsider)).toBe(2);
  const removal = { groupId, usernames: [people.outsider] };
  await phones.owner.ask(REMOVE_SINGLE_GROUP_MEMBER, removal);
  await say('之后');
  expect(await unreadAfterReading(phones.outsider)).toBe(3);
});

test('a private group opens to its code, never to its id; who was removed has to ask', async () => {
  const { owner, outsider } = people;
  const say = (text: string) => phones.owner.ask(GROUP_CHAT, textTo({ groupId }, text));
  const joinsWith = async (code: unknown) => {
    const { value } = await office.request(outsider, `/group/getGroupByHashId?hashId=${code}`);
    expect(value).toEqual({ id: groupId, groupName: code === groupId ? '群聊' : '周会' });
    await phones.outsider.ask(TypeuEnum.JOIN_GROUP, { groupId, message: null });
    return (await groupsOf(outsider)).length === 1;
  };
  const waiting = async () =>
    (await office.request(owner, '/groupSquare/applyPage', { groupId })).value;
  const share = `/group/getGroupShareMessage?groupId=${groupId}`;
  const { hashId } = asFields((await office.request(owner, share)).value);
  expect(await office.request(outsider, share)).toMatchObject({ message: '你不在该群聊中' });

  await say('之前');
  expect(await joinsWith(groupId)).toBe(false);
  expect(await waiting()).toMatchObject({ total: 1, data: [{ userNickname: '刘洋' }] });
  expect(await joinsWith(hashId)).toBe(true);
  expect(await waiting()).toMatchObject({ total: 0 });
  await say('第一次');
  await phones.owner.ask(REMOVE_SINGLE_GROUP_MEMBER, { groupId, usernames: [outsider] });
  await say('不在时');
  expect(await joinsWith(hashId)).toBe(false);
  await phones.admin.ask(TypeuEnum.AGREE_JOIN_GROUP, { groupId, applicant: outsider });
  await say('第二次');

  const newest = { direction: 'LATEST', limit: 20, groupId };
  const { value } = await phones.outsider.fetch(TypeuEnum.SESSION_MESSAGE_PAGE, newest);
  const said = (asFields(value).data as Fields[]).filter(({ msgType }) => msgType === 0);
  expect(said.map(({ msgContent }) => msgContent)).toEqual(['第一次', '第二次']);
});

/** A request with any method; resolves to the reply. */
async function call(userId: string, method: string, path: string, body?: object) {
  const reply = await fetch(`${office.service.httpUrl}/api${path}`, {
    method,
    headers: { Authorization: `Bearer ${await office.token(userId)}` },
    body: body && JSON.stringify(body),
  });
  return asFields(await reply.json());
}

test("a webhook is the owner's, and speaks only while its token holds", async () => {
  const { owner, admin } = people;
  const hooks = `/group/${groupId}/webhooks`;
  const { id, token } = asFields((await call(owner, 'POST', hooks, { name: 'CI' })).value);
  for (const [method = '', path = ''] of [
    ['GET', hooks],
    ['PUT', `${hooks}/${id}/token`],
  ]) {
    expect(await call(admin, method, path)).toMatchObject({ message: '没有权限进行此操作' });
  }
  // It goes into each of the robot's messages.
  const avatar = `https://a.cn/${'a'.repeat(10_000)}`;
  expect(await call(owner, 'PUT', `${hooks}/${id}`, { name: 'CI', avatar })).toMatchObject({
    message: '头像地址不正确',
  });
  const post = async (key: unknown, msgContent: string, fingerPrint = msgContent) => {
    const body = JSON.stringify({ fingerPrint, msgType: 0, msgContent });
    return (await fetch(`${office.service.httpUrl}/api/webhook/${key}`, { method: 'POST', body }))
      .status;
  };

  expect([await post(token, '一'), await post(token, '重发', '一')]).toEqual([200, 200]);
  const { value: fresh } = await call(owner, 'PUT', `${hooks}/${id}/token`);
  expect([await post(token, '旧的'), await post(fresh, '二')]).toEqual([404, 200]);
  const begun = request(`${office.service.httpUrl}/api${hooks}`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${await office.token(owner)}`, Expect: '100-continue' },
  });
  await once(begun, 'continue');
  await phones.owner.ask(TypeuEnum.CHANGE_OWNER, { groupId, to: admin });
  expect(await post(fresh, '移交后')).toBe(200);
  await phones.admin.ask(REMOVE_SINGLE_GROUP_MEMBER, { groupId, usernames: [owner] });
  expect(await post(fresh, '前群主')).toBe(404);
  begun.end('{"name":"人事通知"}');
  const [reply] = await once(begun, 'response');
  expect(await json(reply)).toMatchObject({ message: '你不在该群聊中' });
  const [robot] = (await call(admin, 'GET', hooks)).value as Fields[];
  await call(admin, 'PUT', `${hooks}/${id}/status`, { status: 0 });
  expect(await post(robot?.token, '禁用后')).toBe(403);

  const newest = { direction: 'LATEST', limit: 20, groupId };
  const { value } = await phones.member.fetch(TypeuEnum.SESSION_MESSAGE_PAGE, newest);
  const texts = (asFields(value).data as Fields[]).filter(({ msgType }) => msgType === 0);
  expect(texts.map(({ msgContent }) => msgContent)).toEqual(['一', '二', '移交后']);
});

test("the owner installs the bots of their own company, which can't take a person's role", async () => {
  const { owner, admin } = people;
  const [company] = companiesOf(office.service.context).of(owner);
  const bot = (tenantId = company?.tenantId) =>
    `/groups/${groupId}/bots/standup?organizationId=${tenantId}`;
  const installed = async () =>
    (await call(admin, 'GET', `/groups/${groupId}/bots?organizationId=${company?.tenantId}`)).value;
  expect(await call(admin, 'POST', bot())).toMatchObject({ message: '没有权限进行此操作' });
  expect(await call(owner, 'POST', bot(7))).toMatchObject({ message: '你不是该企业的成员' });
  expect(await call(owner, 'GET', '/bots?organizationId=7')).toMatchObject({ value: null });
  await call(owner, 'POST', bot());
  expect(await installed()).toMatchObject([{ appId: 'standup' }]);
  expect(await phones.owner.ask(TypeuEnum.CHANGE_OWNER, { groupId, to: 'appbot_standup' })).toMatch(
    '机器人',
  );
  await call(owner, 'DELETE', bot());
  expect(await installed()).toEqual([]);
});

test('where joining needs approval, a manager decides', async () => {
  await phones.owner.ask(MODIFY_GROUP, { group: { id: groupId, approval: 1 } });
  await phones.outsider.ask(TypeuEnum.JOIN_GROUP, { groupId, message: '想参加' });
  expect((await phones.admin.push(TypeuEnum.JOIN_GROUP)).fields).toEqual({
    groupId,
    userId: people.outsider,
    message: '想参加',
  });
  expect(await groupsOf(people.outsider)).toEqual([]);

  const decision = { groupId, applicant: people.outsider };
  await phones.admin.ask(TypeuEnum.AGREE_JOIN_GROUP, decision);
  expect((await phones.outsider.push(INVITE_TO_GROUP)).fields.msgContent).toBe('刘洋加入了群聊');
  expect((await phones.member.push(INVITE_TO_GROUP)).fields).toMatchObject({
    groupId,
    users: [people.outsider],
    members: [{ userId: people.outsider, status: 1 }],
  });
  expect(await phones.owner.ask(TypeuEnum.REJECT_JOIN_GROUP, decision)).toMatch('已处理');
});
