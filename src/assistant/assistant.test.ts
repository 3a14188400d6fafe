/** From a screen through the service's agent to what is really changed. */
import { startPhone } from '../../test/phone';
import { travelTo } from '../../test/zone';
import { useAuthStore } from '../auth/authStore';
import { http } from '../auth/http/http';
import { fetchSaaSToken, switchToPersonal } from '../auth/workspace/workspace';
import { aMessage } from '../chat/testMessage';
import * as cloudApis from '../cloud/cloudDocumentApi';
import { subscribeCloudDocumentAiUpdate } from '../cloud/editor/aiUpdates';
import { subscribeAssistantReply } from '../core/messages/assistantReply';
import { emojiMarker } from '../core/messages/content';
import { navigateToScheduleEdit, pushRoute, rememberRoute } from '../core/navigation/navigation';
import { queryClient } from '../core/query/queryClient';
import { UserRoleEnum } from '../im/people/bots';
import { findFriend, useFriendStore } from '../im/people/friendStore';
import { agentRemoteApi } from '../personas/agentRemoteApi';
import { sourceRoomOf } from '../tasks/task';
import { taskApi } from '../tasks/taskApi';
import { type AssistantRoute, resolveAssistantRoute } from './assistantRoute';
import {
  type AssistantCapability,
  CHAT_CAPABILITIES,
  CLOUD_DOCUMENT_CAPABILITIES,
  CONTACT_CAPABILITIES,
  TASK_CAPABILITIES,
} from './catalogue';
import { buildChatContext } from './context/chat';
import { paragraphOf } from './context/plainText';

jest.mock('../platform/system/activity', () => require('../../test/doubles/activity'));
jest.mock('../platform/network/reachability', () => ({
  reachability: { subscribe: () => () => {} },
}));
jest.mock('../platform/sharing/clipboard', () => ({ clipboard: { setText: async () => {} } }));
jest.mock('../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));
jest.mock('../core/navigation/navigation');
jest.mock('../core/log');

type Screen = { name: string; params: object };

const cloud = cloudApis.cloudDocumentApi;

let phone: Awaited<ReturnType<typeof startPhone>>;
let store: typeof import('./store');
let group: Screen;
let serviceAhead = 0;

beforeAll(async () => {
  phone = await startPhone({ clock: () => Date.now() + serviceAhead });
  store = await import('./store');
  await (await import('../im/people/friendSync')).refreshFriends();
  const { groupsOf } = await import('../../server/groups/groups');
  const { sendMessage } = await import('../im/messages/sendMessage');
  const groups = groupsOf(phone.service.context);
  const id = groups.create('群', phone.own);
  groups.addMember(id, phone.own);
  const content = `核对报价单${emojiMarker('1f64f')}`;
  await (await sendMessage({ id, isGroup: true }, { type: 'text', content })).accepted;
  group = { name: 'ChatRoom', params: { sessionId: id, isGroup: true, name: '群' } };
});
// The one object, so that a test can make a request of it fail.
beforeEach(() => jest.spyOn(cloudApis, 'cloudApiOf').mockReturnValue(cloud));
afterEach(() => jest.restoreAllMocks());
afterAll(async () => {
  await phone.stop();
  queryClient.clear();
});

const state = () => store.useAIAssistantStore.getState();

function ask(screen: Screen, userPrompt: string) {
  const route = resolveAssistantRoute(screen);
  if (!route) throw new Error('no assistant there');
  return store.analyze(route, { triggerMode: 'single_click_input', userPrompt });
}

/** What another agent would have proposed. */
const propose = (params: object) =>
  store.useAIAssistantStore.setState(({ actions }) => ({
    actions: actions.map(action => ({ ...action, params: { ...action.params, ...params } })),
  }));

const confirmFirst = () =>
  store.execute(state().actions[0]?.operationId ?? '', { confirmedEach: true });

async function aDocument(...content: object[]) {
  const { id } = await cloud.createFolder({
    spaceId: '',
    parentId: null,
    name: `方案${Math.random()}`,
    nodeType: 'DOCUMENT',
  });
  const write = async (...blocks: object[]) => {
    const { revision, title } = await cloud.getContent(id);
    return cloud.saveContent(id, {
      expectedRevision: revision,
      title,
      contentJson: JSON.stringify({ type: 'doc', content: blocks }),
    });
  };
  await write(paragraphOf('原文'), ...content);
  return {
    id,
    name: 'CloudEditor',
    params: { nodeId: id },
    write,
    read: async () => (await cloud.getContent(id)).contentJson,
  };
}

test('every operation of the catalogue can be asked for by its name, and runs', async () => {
  const task = await taskApi.create({ title: '发布', followerIds: [phone.friend] });
  const screens: [readonly AssistantCapability[], Screen][] = [
    [CHAT_CAPABILITIES, group],
    [TASK_CAPABILITIES, { name: 'TaskDetail', params: { taskId: task.id } }],
    [CONTACT_CAPABILITIES, { name: 'UserProfile', params: { userId: phone.friend } }],
    [CLOUD_DOCUMENT_CAPABILITIES, await aDocument()],
  ];
  const outcomes: Record<string, string | undefined> = {};
  for (const [capabilities, screen] of screens) {
    // In two rounds: an answer holds five actions, and one rewrite outdates the other.
    for (const round of [0, 1]) {
      await ask(
        screen,
        capabilities.flatMap(({ name }, place) => (place % 2 === round ? name : [])).join(' '),
      );
      for (const { operationId, operationCode } of state().actions) {
        const ended = await store.execute(operationId, { confirmedEach: true });
        outcomes[operationCode] ??= ended?.errorMessage ?? ended?.status;
      }
    }
  }
  const codes = screens.flatMap(([capabilities]) =>
    capabilities.map(({ operationCode }) => operationCode),
  );
  expect(outcomes).toEqual(Object.fromEntries(codes.map(code => [code, 'processed'])));
  expect(await taskApi.getDetail(task.id)).toMatchObject({
    assignee: { userId: phone.friend },
    dueAt: expect.stringContaining('20:00'),
  });

  const { data } = await taskApi.getList({ view: 'created', pageNo: 1, pageSize: 50 });
  const fromChat = data.find(({ title }) => title === '跟进：核对报价单🙏');
  expect(fromChat && sourceRoomOf(fromChat, phone.own, [])).toMatchObject({ isGroup: true });
});

test('a reply is drafted into the chat that it answers, and into no other', async () => {
  const { useMessageStore } = await import('../im/messages/messageStore');
  const drafts = jest.fn();
  const stopListening = subscribeAssistantReply(drafts);
  const own = resolveAssistantRoute(group)?.conversationId ?? '';
  for (const inFront of [phone.friend, own]) {
    useMessageStore.getState().setCurrentConversation(inFront);
    await ask(group, '生成可直接发送的回复');
    expect(await confirmFirst()).toMatchObject({ status: 'processed' });
    expect(drafts).toHaveBeenCalledTimes(inFront === own ? 1 : 0);
  }
  stopListening();
});

test('the reminders of a task and of a contact lead back to them', async () => {
  const { reminderService } = await import('../chat/reminders/reminderService');
  const { openReminded } = await import('../chat/messages/cards/cardTaps');
  const schedule = jest.spyOn(reminderService, 'scheduleReminder');
  const { id: taskId } = await taskApi.create({ title: '发布' });
  for (const screen of [
    { name: 'TaskDetail', params: { taskId } },
    { name: 'UserProfile', params: { userId: phone.friend } },
  ]) {
    await ask(screen, '提醒');
    await confirmFirst();
    openReminded(
      aMessage({ extra: { sourceConversationId: schedule.mock.lastCall?.[0].conversationId } }),
    );
  }
  openReminded(aMessage({ extra: { sourceConversationId: `contact-${phone.friend}` } }));
  expect(jest.mocked(pushRoute).mock.calls).toMatchObject([
    ['TaskDetail', { taskId }],
    ['ChatRoom', { sessionId: phone.friend }],
    ['ChatRoom', { sessionId: phone.friend }],
  ]);
});

test('a chat takes several reminders for one time, but none of them twice', async () => {
  const remindOf = async (content: string) => {
    await ask(group, '提醒');
    propose({ content });
    return (await confirmFirst())?.status;
  };
  const outcomes = [];
  for (const content of ['交报告', '带合同', '带合同']) outcomes.push(await remindOf(content));
  expect(outcomes).toEqual(['processed', 'processed', 'failed']);
});

test("a document's tasks are made also where one is due at no time that can be read", async () => {
  await ask(await aDocument(), '待办');
  propose({
    tasks: [
      { title: '报价', dueAt: '待定' },
      { title: '签约', dueAt: '2026年8月28日' },
    ],
  });
  expect(await confirmFirst()).toMatchObject({
    result: { summary: '已创建 2 个任务，未能识别时间“待定”', detail: '报价、签约' },
  });
});

test('a schedule out of a talk with a persona is for people only', async () => {
  const persona = { id: '', userId: '8', name: '老顾', status: 'normal', starMark: 0 } as const;
  useFriendStore.getState().addFriend({ ...persona, roleId: UserRoleEnum.ROLE_PERSONA });
  await ask(group, '日程');
  propose({ attendeeUserIds: [persona.userId, phone.friend] });
  const scheduleDraft = { attendeeUserIds: [phone.friend] };
  expect(await confirmFirst()).toMatchObject({ result: { scheduleDraft } });
});

test('a task is made also where its reminder would come too late', async () => {
  await ask(group, '任务');
  propose({ dueAt: '2026年8月28日', remindAt: '2026-08-28 09:00:00' });
  expect(await confirmFirst()).toMatchObject({ result: { summary: '已创建任务，未设提醒' } });
});

test('a task becomes due earlier also where that is before its reminder', async () => {
  const times = { dueAt: '2099-08-28 18:00:00', remindAt: '2099-08-28 17:00:00' };
  const { id: taskId } = await taskApi.create({ title: '发布', ...times });
  await ask({ name: 'TaskDetail', params: { taskId } }, '修改截止时间');
  propose({ dueAt: '2099-08-27 18:00:00' });
  expect(await confirmFirst()).toMatchObject({ result: { summary: '已修改截止时间，已取消提醒' } });
});

test('texts that are copied together are all on the clipboard, in their order', async () => {
  const { clipboard } = await import('../platform/sharing/clipboard');
  const copied = jest.spyOn(clipboard, 'setText');
  await ask({ name: 'UserProfile', params: { userId: phone.friend } }, '总结 跟进 草稿');
  const actions = await store.executeAll();
  expect(actions).toHaveLength(3);
  expect(copied).toHaveBeenLastCalledWith(actions.map(({ params }) => params.content).join('\n\n'));
});

test('after a picture, a call or a link the proposals are about what was said', async () => {
  const { sendMessage } = await import('../im/messages/sendMessage');
  const peer = { id: String((group.params as { sessionId: string }).sessionId), isGroup: true };
  const picture = JSON.stringify({ url: 'https://files.example/picture.jpg' });
  await (await sendMessage(peer, { type: 'image', content: picture })).accepted;
  await (await sendMessage(peer, { type: 'text', content: 'https://a.cn/x' })).accepted;
  await ask(group, '任务 回复 总结');
  const texts = JSON.stringify(state().actions.map(({ params }) => params));
  expect(texts).toContain('跟进：核对报价单🙏');
  expect(texts).not.toMatch(/url|http|image/);
});

test('the agent is told of every coming stand-up, not only of the first one', async () => {
  const { schedule } = await buildChatContext({ conversationId: '' } as AssistantRoute);
  const standUps = schedule.filter(({ title }) => title === '每日站会');
  expect(new Set(standUps.map(({ startsAt }) => startsAt)).size).toBeGreaterThan(15);
});

test("the agent reads meetings on the phone's clock, whichever one the server writes", async () => {
  travelTo('Asia/Shanghai');
  const meeting = { id: 1, startsAt: '2026-08-28T06:00:00Z', endsAt: '2026-08-28T07:00:00Z' };
  const wholeDay = { ...meeting, id: 2, allDay: true, timezone: 'Asia/Tokyo' };
  jest.spyOn(http, 'get').mockResolvedValue([meeting, wholeDay]);
  const { schedule } = await buildChatContext({ conversationId: '' } as AssistantRoute);
  expect(schedule.map(({ startsAt }) => startsAt)).toEqual([
    '2026-08-28T14:00:00.000+08:00',
    '2026-08-28T00:00:00.000+08:00',
  ]);
});

test('a chat opened from a task goes by its name in the list, not by "来源消息"', async () => {
  const { sendMessage } = await import('../im/messages/sendMessage');
  const { setGroupTag } = await import('../im/groups/groupTags');
  const peer = { id: phone.friend, isGroup: false };
  await (await sendMessage(peer, { type: 'text', content: '你好' })).accepted;
  await setGroupTag(Reflect.get(group.params, 'sessionId'), '周会');
  const nameFor = async (params: object) => {
    await ask({ name: 'ChatRoom', params: { ...params, name: '来源消息' } }, '提醒');
    return state().context?.conversationName;
  };
  const { remark, nickname } = findFriend(phone.friend) ?? {};
  expect(await nameFor({ sessionId: phone.friend })).toBe(remark || nickname);
  expect(await nameFor(group.params)).toBe('周会');
});

test('a suggestion that ends late leaves the dialog of another one open', async () => {
  const { pressDetailButton } = await import('./overlay/buttons');
  await ask(group, '任务 总结');
  const [one, other] = state().actions;
  if (!one || !other) throw new Error('two were asked for');
  store.openActionDetail(one);
  const pressed = pressDetailButton(one);
  store.openActionDetail(other);
  await pressed;
  expect(state().detail?.operationId).toBe(other.operationId);
});

const OPENED = ['已完成', 3000];
const WAITS = ['打开日程', undefined];

test.each([
  ['one opens, and the other waits on its toast', true, [OPENED, WAITS]],
  ['none opens when the person has gone on', false, [WAITS, WAITS]],
])('of two schedules run together %s', async (_, isStillHere, toasts) => {
  jest.mocked(rememberRoute).mockReturnValue(() => isStillHere);
  const open = jest.mocked(navigateToScheduleEdit).mockClear();
  const { pressExecuteAll, toastLabel, toastLifetime } = await import('./overlay/buttons');
  await ask(group, '日程');
  store.useAIAssistantStore.setState(({ actions }) => ({
    actions: actions.flatMap(action => [action, { ...action, operationId: 'second' }]),
  }));
  await pressExecuteAll();
  expect(open.mock.calls).toMatchObject(isStillHere ? [[{ sourceConversationIsGroup: true }]] : []);
  expect(state().actions.map(action => [toastLabel(action), toastLifetime(action)])).toEqual(
    toasts,
  );
});

test('a rewrite needs its own confirmation and spares what was written since, also after another analysis', async () => {
  const document = await aDocument();
  await ask(document, '润色');
  expect(await store.executeAll()).toEqual([]);
  await document.write(paragraphOf('新写的'));
  jest
    .spyOn(phone.service.context.faults, 'judgeRequest')
    .mockImplementation(({ path }) =>
      path.endsWith('/devices') ? { status: 500, body: {} } : undefined,
    );
  await ask(document, '润色');
  expect(state().toasts.map(({ title }) => title)).toEqual(['AI 助手暂时不可用', '润色并写回']);
  expect((await confirmFirst())?.status).toBe('failed');
  expect(await document.read()).toContain('新写的');
});

test.each([
  ['failed', [{ type: 'image', attrs: { src: 'https://example.com/a.png' } }]],
  ['processed', []],
])('without a safety copy a rewrite is %s for %j', async (status, content) => {
  const document = await aDocument(...content);
  await ask(document, '润色');
  jest.spyOn(cloud, 'createVersion').mockRejectedValue(new Error('版本已满'));
  expect((await confirmFirst())?.status).toBe(status);
  expect((await document.read()).includes('不会润色')).toBe(status === 'processed');
});

test("the outline of a colleague's document lies in one's own space, where theirs is closed", async () => {
  const { id, name } = await aDocument();
  await ask({ name, params: { nodeId: id, spaceId: 'theirs', parentId: 'theirs' } }, '大纲');
  const { id: cloudNodeSpaceId } = await cloud.ensurePersonalSpace();
  expect(await confirmFirst()).toMatchObject({
    result: { summary: '已在个人空间创建大纲文档', cloudNodeSpaceId },
  });
});

test("the editor is told the rewrite's own revision when somebody saves right after it", async () => {
  const document = await aDocument();
  await ask(document, '润色');
  const { saveContent } = cloud;
  let revision = '';
  jest.spyOn(cloud, 'saveContent').mockImplementationOnce(async (...request) => {
    const saved = await saveContent(...request);
    revision = saved.revision;
    await document.write(paragraphOf('别人的'));
    return saved;
  });
  const told = jest.fn();
  const stop = subscribeCloudDocumentAiUpdate(told);
  await confirmFirst();
  stop();
  expect(told.mock.calls).toMatchObject([
    [{ revision, safeHtml: expect.not.stringContaining('别人的') }],
  ]);
});

test('on the list of favourites it reads the favourites', async () => {
  const [liked, other] = [await aDocument(), await aDocument()];
  await cloud.addCloudFavorite(liked.id);
  await ask({ name: 'CloudNodeList', params: { mode: 'favorites', spaceId: '' } }, '总结');
  const nodes = JSON.stringify(state().context?.contextData.nodes);
  expect([liked, other].map(({ id }) => nodes.includes(id))).toEqual([true, false]);
});

test('a change of workspace ends the suggestions, and the analysis under way', async () => {
  await fetchSaaSToken({ companyId: '1' });
  await ask(group, '文档');
  expect(state().actions).toHaveLength(1);
  const stop = phone.service.context.faults.onRequest(({ path }) =>
    path.endsWith('/ticket') ? { delay: 300 } : undefined,
  );
  await Promise.all([ask(group, '文档'), switchToPersonal()]);
  stop();
  expect(state()).toMatchObject({ actions: [], toasts: [], analyzing: false });
});

test('an action that fails after a later analysis has replaced it still says so', async () => {
  await ask(group, '任务');
  jest.spyOn(taskApi, 'create').mockImplementation(async () => {
    await ask(group, '总结');
    throw new Error('网络请求失败');
  });
  await confirmFirst();
  expect(state().toasts[0]).toMatchObject({ title: '创建任务失败', description: '网络请求失败' });
});

test("the rest of a document's tasks is not made for whoever signs in meanwhile", async () => {
  const { user } = useAuthStore.getState();
  await ask(await aDocument(paragraphOf('第二件事')), '待办');
  const { create } = taskApi;
  const made = jest.spyOn(taskApi, 'create').mockImplementationOnce(async payload => {
    const task = await create(payload);
    useAuthStore.setState({ user: user && { ...user, id: phone.friend, username: phone.friend } });
    return task;
  });
  await confirmFirst();
  useAuthStore.setState({ user });
  expect(made).toHaveBeenCalledTimes(1);
});

test("the service's tickets work once and in time, and only their session's cookie opens the agent", async () => {
  const open = async () => {
    const { url } = await agentRemoteApi.requestTicket('demo-desktop');
    const cookie = (await fetch(url)).headers.get('set-cookie')?.split(';')[0] ?? '';
    return { url, cookie };
  };
  await ask(group, '<script>偷</script>');
  const [{ url, cookie }, other] = [await open(), await open()];
  const call = async (cookie: string) =>
    (await fetch(new URL('api/session/create', url), { method: 'POST', headers: { cookie } }))
      .status;
  expect([
    (await fetch(url)).status,
    await call(''),
    await call(other.cookie),
    await call(cookie),
  ]).toEqual([401, 401, 401, 200]);
  expect(await (await fetch(url, { headers: { cookie } })).text()).toContain('&lt;script&gt;偷');

  const late = await agentRemoteApi.requestTicket('demo-desktop');
  serviceAhead = 61_000;
  expect([(await fetch(late.url)).status, await call(cookie)]).toEqual([401, 200]);
  serviceAhead = 31 * 60_000;
  expect(await call(cookie)).toBe(401);
});
