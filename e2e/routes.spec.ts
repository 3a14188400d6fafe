/** Every screen opens, whatever it is given: never blank, never waiting for ever, with a way back. */
import type { Page } from '@playwright/test';
import { readDetails } from '../server/personas/details';
import { personasOf } from '../server/personas/personas';
import { collection } from '../server/records/collection';
import type { Service } from '../server/service';
import { expect, PEOPLE, signIn, test, untilKeptWhole } from './fixtures';
import { currentScreen, goHome, openScreen, reachNavigator } from './navigator';

type Params = Record<string, unknown>;

/** The routes are dealt out to so many tests, which run side by side. */
const HANDS = 3;

/** A folder for pictures of every screen, narrow and dark, wide and light. */
const { SHOTS } = process.env;

/** These wait for another person, and say so. */
const WAITING = ['Meet', 'CallScreen'];

const WAYS: Record<string, (seeded: Params) => Params | undefined> = {
  'what the seed has': seeded => seeded,
  nothing: () => undefined,
  nonsense: seeded =>
    Object.fromEntries(
      Object.entries(seeded).map(([name, value]) => [
        name,
        typeof value === 'string' ? '../9?%' : [{ id: null }, -1],
      ]),
    ),
  'no network': seeded => seeded,
};

for (const [way, paramsFrom] of Object.entries(WAYS)) {
  for (let hand = 0; hand < HANDS; hand++) {
    test(`every screen opens with ${way} (${hand + 1})`, async ({ phoneOf, service }) => {
      test.setTimeout(300_000);
      const phone = await phoneOf('张伟');
      if (SHOTS) await followSystemLook(phone);
      await expect(phone.getByRole('button', { name: '李娜会话' })).toBeVisible();
      const errors = collectErrors(phone);
      const names = await reachNavigator(phone);
      expect(names).toHaveLength(116);
      if (way === 'no network') {
        await untilKeptWhole(phone, service);
        await phone.context().setOffline(true);
      }
      // Pauses between two tries of a request are skipped.
      await phone.clock.install();

      const seeded = seededParams(service, phone);
      for (const name of names.filter((_, index) => index > 0 && index % HANDS === hand)) {
        await openScreen(phone, name, paramsFrom(seeded(name)));
        await expect.soft
          .poll(() => complaintAbout(phone), { message: name, intervals: [150], timeout: 10_000 })
          .toBeUndefined();
        if (SHOTS) await takePictures(phone, `${SHOTS}/${way}/${name}`);
        expect.soft(errors.splice(0), name).toEqual([]);
        await goHome(phone);
      }
    });
  }
}

/** The screens that show something of the person's own. */
const PERSONAL = `
  ChatRoom ReminderList Search UserProfile FriendRequests EditProfile AccountSecurity GroupInfo
  Favorite Company CustomerList ManageEnterprise CustomerManagement TaskList TaskDetail Schedule
  CloudDocumentHome CloudEditor CloudSharedList Attendance AttendanceSettings AttendanceManagement
  PersonaList UserPersonaEdit AssistantTaskList CircleFeed CircleNotifications`
  .trim()
  .split(/\s+/);

test('the next person sees on a used phone what they see on a new one', async ({
  phoneOf,
  service,
}) => {
  test.setTimeout(300_000);
  const used = await phoneOf('张伟');
  const seeded = seededParams(service, used);
  await reachNavigator(used);
  await used.clock.install();
  for (const name of PERSONAL) {
    await openScreen(used, name, seeded(name));
    await expect.poll(() => complaintAbout(used), { message: name }).toBeUndefined();
    if (name === 'ChatRoom') await used.getByRole('textbox').fill('还没写完的话');
    await goHome(used);
  }
  await openScreen(used, 'Settings');
  await used.getByRole('button', { name: '退出登录' }).click();
  await used.getByRole('alertdialog').getByRole('button', { name: '退出登录' }).click();
  await signIn(used, '刘洋');

  const fresh = await phoneOf('刘洋');
  const phones = [used, fresh];
  await Promise.all(phones.map(reachNavigator));
  for (const name of ['MainTabs', ...PERSONAL]) {
    await Promise.all(phones.map(phone => openScreen(phone, name, seeded(name))));
    await expect.poll(() => complaintAbout(used), { message: name }).toBeUndefined();
    const leftOver = async () => [...(await wordsOn(used)).difference(await wordsOn(fresh))];
    await expect.soft.poll(leftOver, { message: name }).toEqual([]);
    await Promise.all(phones.map(goHome));
  }
});

/** Without digits: the two phones' clocks differ. */
const wordsOn = async (phone: Page) =>
  new Set((await phone.locator('#root').ariaSnapshot()).match(/\p{Script=Han}+/gu));

test('youth mode bars the circle and the square, whoever asks for them', async ({
  phoneOf,
  service,
}) => {
  const phone = await phoneOf('张伟');
  const seeded = seededParams(service, phone);
  const barred = (await reachNavigator(phone)).filter(name => /^(Circle|GroupSquare)/.test(name));
  await openScreen(phone, 'YouthMode');
  await phone.getByRole('textbox').fill('1234');
  await phone.getByRole('button', { name: '开启青少年模式' }).click();
  await phone.getByRole('button', { name: '确定' }).click();

  expect(barred).toHaveLength(11);
  for (const name of barred) {
    await openScreen(phone, name, seeded(name));
    await expect(phone.getByRole('alertdialog')).toContainText('青少年模式下无法访问');
    expect(await currentScreen(phone)).toBe('YouthMode');
    await phone.getByRole('button', { name: '确定' }).click();
  }
});

/** One record fits all: each route takes from it what it reads. */
function seededParams({ context }: Service, phone: Page): (route: string) => Params {
  const { accounts, database } = context;
  const [ownId, userId] = [PEOPLE.张伟, PEOPLE.李娜].map(number => accounts.byPhone(number)?.id);
  const first = (table: string, fits: (item: Params) => boolean = () => true) =>
    collection<{ id: string } & Params>(database, table).find(fits)[0];
  const idIn = (from: string) =>
    database.prepare(`SELECT CAST(id AS TEXT) id FROM ${from}`).get()?.id;
  const document = first('cloud_nodes', node => node.nodeType === 'DOCUMENT');
  const file = first('cloud_nodes', node => node.nodeType === 'FILE');
  const persona =
    first('personas', item => item.ownerId === ownId) ??
    personasOf(context).add(ownId ?? '', 'character', readDetails({ name: '小澄' }));
  const message = { id: '1', content: '周五见', type: 'text', senderName: '李娜', sendTime: 1e12 };
  const page = new URL('/privacy.html', phone.url()).href;
  const organization = { organizationId: '1001', organizationName: '澄语科技' };
  const shared = {
    ...{
      userId,
      username: userId,
      nickname: '李娜',
      name: '李娜',
      title: '首页改版',
      keyword: '方案',
    },
    ...{ sessionId: userId, conversationId: userId, conversationName: '李娜' },
    ...{ messageId: '1', messageContent: '周五见', messages: [message] },
    ...{ groupId: idIn('im_group'), appId: 'standup', postId: idIn('circle_post') },
    ...{ taskId: first('tasks')?.id, eventId: first('schedules')?.id, id: '1' },
    ...{ nodeId: document?.id, spaceId: document?.spaceId, kind: 'team' },
    ...{ personaId: persona.id, personaUsername: persona.id },
    ...{ latitude: 31.23, longitude: 121.47, address: '人民广场' },
    ...{ url: page, previewUrl: page, fileUrl: page, fileName: '隐私政策' },
    ...organization,
  };
  const listed = { groupId: first('square_listings')?.id };
  const own: Record<string, Params> = {
    AssistantTaskDetail: { taskId: first('assistant_tasks')?.id ?? '1' },
    CircleVisibilityPicker: { mode: 'selected' },
    CloudFilePreview: { nodeId: file?.id, name: file?.name },
    EnterpriseMemberEdit: { member: { id: idIn('members'), userId: ownId, ...organization } },
    ForwardMulti: { mode: 'merge' },
    GroupMemberPicker: { mode: 'invite' },
    GroupSquareDetail: listed,
    GroupSquareList: { mode: 'hot', keyword: '' },
    GroupSquareQuiz: { groupId: undefined },
    WebhookDetail: { mode: 'create' },
  };
  return route => ({ ...shared, ...own[route] });
}

/** Undefined once the screen is in order. */
async function complaintAbout(phone: Page): Promise<string | undefined> {
  await phone.clock.fastForward(2000);
  const name = await currentScreen(phone);
  const shows = async (role: 'progressbar' | 'button' | 'alertdialog', label?: RegExp) =>
    (await phone.getByRole(role, { name: label }).count()) > 0;
  // It has closed itself, or asks something first.
  if (name === 'MainTabs' || (await shows('alertdialog'))) return undefined;
  if (await phone.getByText('页面出错了').isVisible()) return 'could not be drawn';
  if (!WAITING.includes(name) && (await shows('progressbar'))) return 'is still loading';
  if (await shows('button', /^$/)) return 'has a button without a name';
  return (await shows('button', /返回|关闭|取消|挂断/)) ? undefined : 'has no way back';
}

/** Requests that fail or are refused are the screen's to tell, and the test's own clock is a script. */
const NO_FAULT =
  /^Failed to load resource|ERR_INTERNET_DISCONNECTED|NoReplyError|CloudApiError|Failed to fetch|^Blocked script/;

function collectErrors(phone: Page): string[] {
  const errors: string[] = [];
  phone.on('pageerror', error => errors.push(error.message));
  phone.on('console', line => {
    if (line.type() === 'error' && !NO_FAULT.test(line.text())) errors.push(line.text());
  });
  return errors;
}

async function followSystemLook(phone: Page): Promise<void> {
  const settings = JSON.stringify({ state: { themeMode: 'system' }, version: 0 });
  await phone.evaluate(text => localStorage.setItem('app-settings', text), settings);
  await phone.reload();
}

async function takePictures(phone: Page, path: string): Promise<void> {
  for (const [colorScheme, width] of [
    ['dark', 360],
    ['light', 430],
  ] as const) {
    await phone.emulateMedia({ colorScheme });
    await phone.setViewportSize({ width, height: 780 });
    await phone.waitForTimeout(400);
    await phone.screenshot({ path: `${path}.${colorScheme}.png` });
  }
}
