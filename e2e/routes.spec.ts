/** Every screen opens, whatever it is given: never blank, never waiting for ever, with a way back. */
import type { Page } from '@playwright/test';
import { collection } from '../server/collection';
import type { Service } from '../server/service';
import { expect, PEOPLE, test, untilKeptWhole } from './fixtures';

type Params = Record<string, unknown>;

/** The routes are dealt out to so many tests, which run side by side. */
const HANDS = 3;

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

      const seeded = seededParams(service);
      for (const name of names.filter((_, index) => index > 0 && index % HANDS === hand)) {
        await phone.evaluate(to => window.appNavigator.navigate(to.name, to.params), {
          name,
          params: paramsFrom(seeded(name)),
        });
        await expect.soft
          .poll(() => complaintAbout(phone), { message: name, intervals: [150], timeout: 10_000 })
          .toBeUndefined();
        if (process.env.SHOTS) await takePictures(phone, `${process.env.SHOTS}/${way}/${name}`);
        expect.soft(errors.splice(0), name).toEqual([]);
        await goHome(phone);
      }
    });
  }
}

/** One record fits all: each route takes from it what it reads. */
function seededParams({ context, httpUrl }: Service): (route: string) => Params {
  const { accounts, database } = context;
  const [ownId, userId] = [PEOPLE.张伟, PEOPLE.李娜].map(phone => accounts.byPhone(phone)?.id);
  const first = (table: string, fits: (item: Params) => boolean = () => true) =>
    collection<{ id: string } & Params>(database, table).find(fits)[0];
  const idIn = (from: string) =>
    database.prepare(`SELECT CAST(id AS TEXT) id FROM ${from}`).get()?.id;
  const document = first('cloud_nodes', node => node.nodeType === 'DOCUMENT');
  const file = first('cloud_nodes', node => node.nodeType === 'FILE');
  const persona = first('personas', ({ ownerId }) => ownerId === ownId);
  const message = { id: '1', content: '周五见', type: 'text', senderName: '李娜', sendTime: 1e12 };
  const page = `${httpUrl}/privacy.html`;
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
    ...{ personaId: persona?.id, personaUsername: persona?.username },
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
  const name = await phone.evaluate(() => window.appNavigator.getRootState().routes.at(-1)?.name);
  const shows = async (role: 'progressbar' | 'button' | 'alertdialog', label?: RegExp) =>
    (await phone.getByRole(role, { name: label }).count()) > 0;
  // It has closed itself, or asks something first.
  if (name === 'MainTabs' || (await shows('alertdialog'))) return undefined;
  if (await phone.getByText('页面出错了').isVisible()) return 'could not be drawn';
  if (!WAITING.includes(name ?? '') && (await shows('progressbar'))) return 'is still loading';
  return (await shows('button', /返回|关闭|取消|挂断/)) ? undefined : 'has no way back';
}

async function goHome(phone: Page): Promise<void> {
  const answers = phone.getByRole('alertdialog').getByRole('button');
  await phone.evaluate(() => window.appNavigator.resetRoot(window.homeState));
  while ((await answers.count()) > 0) await answers.first().click();
}

/** A request that fails is the screen's to tell; anything else in the console is a fault. */
function collectErrors(phone: Page): string[] {
  const errors: string[] = [];
  phone.on('pageerror', error => errors.push(error.message));
  phone.on('console', line => {
    const isFault = line.type() === 'error' && !line.text().startsWith('Failed to load resource');
    if (isFault) errors.push(line.text());
  });
  return errors;
}

async function takePictures(phone: Page, path: string): Promise<void> {
  await phone.waitForTimeout(500);
  await phone.screenshot({ path: `${path}.png` });
}

declare global {
  interface Window {
    appNavigator: {
      navigate(name: string, params?: object): void;
      resetRoot(state: object): void;
      getRootState(): { routeNames: string[]; routes: { name: string }[] };
    };
    homeState: object;
  }
}

/** Finds it in React's tree, so that the app needs no door for tests. Gives the routes' names. */
const reachNavigator = (phone: Page) =>
  phone.evaluate(() => {
    interface Fiber {
      return: Fiber | null;
      memoizedProps?: { value?: Partial<Window['appNavigator']> };
    }
    const [, tab] =
      Object.entries(document.querySelector('[role="tab"]') ?? {}).find(([key]) =>
        key.startsWith('__reactFiber'),
      ) ?? [];
    for (let fiber: Fiber | null = tab as Fiber; fiber; fiber = fiber.return) {
      const value = fiber.memoizedProps?.value;
      if (value?.resetRoot) window.appNavigator = value as Window['appNavigator'];
    }
    const state = window.appNavigator.getRootState();
    window.homeState = state;
    return state.routeNames;
  });
