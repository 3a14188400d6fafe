import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { emojiMarker } from '../../src/core/messages/content';
import { asFields, asList, asTexts, type Fields } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import { promptOfPersona } from '../ai/personaAccess';
import { PASSWORD } from '../seed';
import { openOffice, type TestOffice } from '../testing/office';
import { type TestPhone, textTo } from '../testing/testPhone';
import { NOVEL_UPLOAD } from './novel';
import { personasOf } from './personas';
import { newTask, workOf } from './work';

const { SINGLE_CHAT } = TypeuEnum;

let office: TestOffice;
let [owner, other] = ['', ''];
let phone: TestPhone;
const directory = mkdtempSync(join(tmpdir(), 'personas-'));

async function open() {
  office = await openOffice({ databaseFile: join(directory, 'service.sqlite') });
  [owner, other] = office.ids;
  phone = await office.phone(owner);
}
beforeAll(open);
afterAll(async () => {
  await office.service.stop();
  rmSync(directory, { recursive: true });
});

const ask = (path: string, body?: object) => office.request(owner, path, body);
const create = async (given: object) =>
  String(asFields((await ask('/persona/create', { name: '小澄', ...given })).value).id);
const write = (friendId: string, text: string) =>
  phone.ask(SINGLE_CHAT, textTo({ friendId }, text));
const hear = (text: string) => phone.next(({ fields }) => String(fields.msgContent).includes(text));

async function order(goal: string, settings: object = {}) {
  const personaId = await create({ type: 'assistant', ...settings });
  await write(personaId, goal);
  const { ext } = (await hear(`“${goal}”已开始排队`)).fields;
  return { personaId, path: `/assistant/tasks/${JSON.parse(String(ext)).assistantTask.taskId}` };
}

async function reach(path: string, status: string): Promise<Fields> {
  for (; ; await wait(50)) {
    const detail = asFields((await ask(path)).value);
    if (asFields(detail.task).status === status) return detail;
  }
}

async function answerQuestion(path: string) {
  const question = asFields(asList((await reach(path, 'waiting_input')).events).at(-1));
  const { questionId } = JSON.parse(String(question.detailJson));
  return ask(`${path}/answer`, { questionId, answer: '团队' });
}

test('a persona, its tasks and its memory exist only for their maker', async () => {
  const { personaId: id, path } = await order('写一份保密周报');
  const reads = [`/persona/${id}`, path, `${path}/events`, `${path}/artifacts`];
  reads.push(`/assistant/${id}/memories`, `/friend/getFriendBasicProfile?username=${id}`);
  const writes = [
    ...['update', 'delete', 'enable', 'chat'].map(verb => `/persona/${id}/${verb}`),
    ...['cancel', 'retry', 'approval', 'answer'].map(verb => `${path}/${verb}`),
  ];
  for (const read of reads) expect((await office.request(other, read)).code).toBe('000404');
  for (const it of writes) expect((await office.request(other, it, {})).code).toBe('000404');
  for (const list of ['/persona/list', `/assistant/tasks?personaId=${id}`]) {
    expect((await office.request(other, list)).value).toEqual([]);
  }

  const stranger = await office.phone(other);
  expect(await stranger.ask(SINGLE_CHAT, textTo({ friendId: id }, '你好'))).toBeDefined();
  expect(await stranger.ask(TypeuEnum.FRIEND_APPLY, { username: id })).toBe('用户不存在');
  const group = { groupName: '周会', members: [other, id] };
  expect(await phone.ask(TypeuEnum.CREATE_GROUP, { group })).toContain('不能加入群聊');
});

test('it answers only while it is switched on and among the contacts', async () => {
  const id = await create({});
  const canTalk = () =>
    promptOfPersona(office.service.context, { userId: owner, personaUsername: id }) !== undefined;
  await ask(`/persona/${id}/enable?enabled=false`, {});
  await write(id, '在吗');
  await hear('小澄已停用');
  expect(canTalk()).toBe(false);

  await ask(`/persona/${id}/enable?enabled=true`, {});
  await phone.ask(TypeuEnum.FRIEND_DELETE, { username: id });
  expect((await ask(`/persona/${id}`)).value).toMatchObject({ enabled: false });
  await ask(`/persona/${id}/enable?enabled=true`, {});
  await write(id, '回来了吗');
  await hear('你说的是：回来了吗');
  expect(canTalk()).toBe(true);
});

test('the form of a character cannot overwrite an assistant', async () => {
  const id = await create({ type: 'assistant', permissionPreset: 'readonly' });
  expect((await ask(`/persona/${id}/update`, { name: '新名字' })).code).toBe('000400');
});

test('rights decide what a task does, and a refused or cancelled step writes nothing', async () => {
  const run = async (goal: string, permissionPreset: string, decision?: 'reject' | 'cancel') => {
    const { path } = await order(goal, { permissionPreset });
    await answerQuestion(path);
    if (!decision) return asList((await reach(path, 'completed')).artifacts).length;
    const [approval] = asList((await reach(path, 'waiting_approval')).approvals);
    const request = asTexts(approval, 'approvalId');
    await ask(`${path}/${decision === 'cancel' ? 'cancel' : 'approval'}`, { ...request, decision });
    const late = await ask(`${path}/approval`, { ...request, decision: 'allow_once' });
    expect(late.code).toBe('000409');
    const end = await reach(path, decision === 'cancel' ? 'cancelled' : 'failed');
    return asList(end.artifacts).length;
  };
  const files = await Promise.all([
    run('信任', 'trusted'),
    run('只读', 'readonly'),
    run('拒绝', 'standard', 'reject'),
    run('取消', 'standard', 'cancel'),
  ]);
  expect(files).toEqual([1, 0, 0, 0]);
});

test('a restart interrupts what was running, and its retry goes on', async () => {
  const { context } = office.service;
  const assistant = personasOf(context).require(owner, await create({ type: 'assistant' }));
  const path = `/assistant/tasks/${workOf(context).begin(assistant, '整理纪要').id}`;
  // However long the service takes to stop, the task does not get as far as its question.
  workOf(context).stop();
  await office.service.stop();
  await open();
  await reach(path, 'interrupted');
  const { value } = await ask(`${path}/retry`, {});
  expect((await answerQuestion(`/assistant/tasks/${value}`)).code).toBe('000000');
});

test('the service starts also when somebody has no room left for a task under way', async () => {
  const { context, stop } = office.service;
  const maker = office.ids[2];
  const { value } = await office.request(maker, '/persona/create', {
    type: 'assistant',
    name: '小澄',
  });
  const assistant = personasOf(context).require(maker, String(asFields(value).id));
  function fill(size: number): never {
    for (;;) {
      const task = newTask(assistant, '', { id: context.nextId(), at: 0 });
      workOf(context).keep(assistant, { ...task, goal: 'x'.repeat(size) });
    }
  }
  for (const size of [400_000, 4_000, 0]) expect(() => fill(size)).toThrow('已达上限');
  await stop();
  await open();
});

test('it remembers only when it may', async () => {
  for (const memoryEnabled of [true, false]) {
    const id = await create({ type: 'assistant', memoryEnabled });
    await write(id, `记住：先给结论${emojiMarker('1f64f')}`);
    const kept = asList((await ask(`/assistant/${id}/memories`)).value);
    expect(kept).toMatchObject(memoryEnabled ? [{ source: 'short', content: '先给结论🙏' }] : []);
  }
});

const PNG = Buffer.from('89504e470d0a1a0a0000000d', 'hex');

test.each([
  ['in UTF-8', Buffer.from('天亮了。林黛玉进了贾府。'), '成功'],
  ['in GB 18030', Buffer.from('c1d6f7ecd3f1', 'hex'), '成功'],
  ['without the character', Buffer.from('天亮了。'), '小说中没有找到“林黛玉”'],
  ['that is empty', Buffer.from(' \n'), '小说文件是空的'],
  ['that is a picture', PNG, '小说文件不是文本，请选择 .txt 文件'],
  ['that is too large', Buffer.alloc(NOVEL_UPLOAD.bytes, 'a'), '小说文件不能超过 20 MB'],
])('a novel %s', async (_, novel, message) => {
  const body = new FormData();
  body.append('file', new Blob([novel]), 'novel.txt');
  body.append('characterName', '林黛玉');
  body.append('avatar', new Blob([PNG]), 'avatar.png');
  const reply = await fetch(`${office.service.httpUrl}/api/persona/novel/upload`, {
    method: 'POST',
    body,
    headers: { Authorization: `Bearer ${await office.token(owner)}` },
  });
  expect(await reply.json()).toMatchObject({ message });
});

test('what a closed account told its personas is not kept', async () => {
  const [, , , leaver] = office.ids;
  await office.request(leaver, '/persona/create', { name: '小澄' });
  await office.request(leaver, '/persona/user-profile/save', { name: '刘洋' });
  const { of, profiles } = personasOf(office.service.context);
  const kept = () => [...of(leaver), profiles.get(leaver)].filter(Boolean);
  expect(kept()).toHaveLength(2);
  await office.request(leaver, '/user/closeUser');
  expect(kept()).toEqual([]);
});

test("a ticket is for a ready computer, and what it opens ends with the phone's sign-in", async () => {
  const signIn = await ask('/auth/login', { phone: '13800000002', password: PASSWORD });
  const { accessToken, refreshToken } = asTexts(signIn.value, 'accessToken', 'refreshToken');
  const address = async () => {
    const reply = await fetch(`${office.service.httpUrl}/api/agent/remote/ticket`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${accessToken}` },
      body: JSON.stringify({ deviceId: 'demo-desktop' }),
    });
    return asTexts(asFields(await reply.json()).value, 'url').url;
  };
  expect((await ask('/agent/remote/ticket', { deviceId: 'demo-laptop' })).code).toBe('000409');
  const [used, unused] = [await address(), await address()];
  const cookie = (await fetch(used)).headers.get('set-cookie')?.split(';')[0] ?? '';
  const visit = async (url: string) => (await fetch(url, { headers: { cookie } })).status;
  expect(await visit(used)).toBe(200);

  await ask('/auth/logout', { refreshToken });
  expect([await visit(used), await visit(unused)]).toEqual([401, 401]);
});
