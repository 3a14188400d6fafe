/** Every screen opens, whatever it is given: never blank, never waiting for ever, with a way back. */
import type { Page } from '@playwright/test';
import { button } from './support/controls';
import { plugInDevices, shareInto } from './support/devices';
import { expect, PEOPLE, signIn, test, untilKeptWhole } from './support/fixtures';
import {
  complaintAbout,
  currentScreen,
  goHome,
  openScreen,
  reachNavigator,
  signOut,
} from './support/navigator';
import { type Params, seededParams } from './support/seededParams';

/** The routes are dealt out to so many tests, which run side by side. */
const HANDS = 3;

/** A folder for pictures of every screen, narrow and dark, wide and light. */
const { SHOTS } = process.env;

const asSeeded = (seeded: Params) => seeded;

const WAYS = {
  'what the seed has': asSeeded,
  nothing: () => undefined,
  nonsense: seeded =>
    Object.fromEntries(
      Object.entries(seeded).map(([name, value]) => [
        name,
        typeof value === 'string' ? '../9?%' : [{ id: null }, -1],
      ]),
    ),
  'no network': asSeeded,
} satisfies Record<string, (seeded: Params) => Params | undefined>;

type Way = keyof typeof WAYS;

for (const way of Object.keys(WAYS) as Way[]) {
  for (let hand = 0; hand < HANDS; hand++) {
    test(`every screen opens with ${way} (${hand + 1})`, async ({ phoneOf, service }) => {
      const phone = await phoneOf('张伟');
      if (SHOTS) await followSystemLook(phone);
      await expect(phone.getByRole('button', { name: '李娜会话' })).toBeVisible();
      await plugInDevices(phone);
      const [, ...names] = await reachNavigator(phone);
      expect(names).toHaveLength(115);
      if (way === 'no network') await untilKeptWhole(phone, service);

      const dealt = names.filter((_, index) => index % HANDS === hand);
      await visit(phone, dealt, way, seededParams(service, phone));
    });
  }

  test(`the screens before sign-in open with ${way}`, async ({ phone, service }) => {
    if (SHOTS) await followSystemLook(phone);
    if (way === 'no network') {
      // A browser keeps its copy of the app from the first sign-in on.
      await signIn(phone, '张伟');
      await untilKeptWhole(phone, service);
      await reachNavigator(phone);
      await signOut(phone);
    }
    await expect(phone.getByRole('tab', { name: '密码登录' })).toBeVisible();
    const names = await reachNavigator(phone);
    expect(names).toHaveLength(7);

    const seeded = seededParams(service, phone);
    await visit(phone, names, way, name => ({ ...seeded(name), phone: PEOPLE.张伟 }));
  });
}

test('youth mode bars the circle, the square and new friends, whoever asks for them', async ({
  phoneOf,
  service,
}) => {
  const phone = await phoneOf('张伟');
  const seeded = seededParams(service, phone);
  const barred = (await reachNavigator(phone)).filter(name =>
    /^(Circle|GroupSquare|Meet)/.test(name),
  );
  await openScreen(phone, 'YouthMode');
  await phone.getByRole('textbox').fill('1234');
  await phone.getByRole('button', { name: '开启青少年模式' }).click();
  await phone.getByRole('button', { name: '确定' }).click();

  expect(barred).toHaveLength(12);
  for (const name of barred) {
    await openScreen(phone, name, seeded(name));
    await expect(phone.getByRole('alertdialog')).toContainText('青少年模式下无法');
    expect(await currentScreen(phone)).toBe('YouthMode');
    await phone.getByRole('button', { name: '确定' }).click();
  }

  await openScreen(phone, 'FriendRequests');
  await button(phone, '同意').click();
  await expect(phone.getByRole('alertdialog')).toContainText('青少年模式下无法使用此功能');
});

async function visit(phone: Page, names: string[], way: Way, seeded: (name: string) => Params) {
  const mayFail = way !== 'what the seed has';
  const errors = collectErrors(phone, { mayFail });
  if (way === 'no network') await phone.context().setOffline(true);
  // Pauses between two tries of a request are skipped.
  await phone.clock.install();

  for (const name of names) {
    // A share has its id on the phone only.
    if (name === 'ShareConversationPicker' && WAYS[way] === asSeeded) {
      await shareInto(phone, '排期.txt', 'text/plain', Buffer.from('周五提测'));
      await expect.poll(() => currentScreen(phone)).toBe(name);
    } else await openScreen(phone, name, WAYS[way](seeded(name)));
    await expect.soft
      .poll(() => complaintAbout(phone), { message: name, intervals: [150] })
      .toBeUndefined();
    if (!mayFail) {
      // Nobody is there to be called.
      if (name !== 'CallScreen') expect.soft(await currentScreen(phone)).toBe(name);
      expect
        .soft(await phone.getByText(FAILURE).filter({ visible: true }).allTextContents(), name)
        .toEqual([]);
    }
    if (SHOTS) await takePictures(phone, `${SHOTS}/${way}/${name}`);
    expect.soft(errors.splice(0), name).toEqual([]);
    await goHome(phone);
  }
}

const FAILURE = /不存在|网络错误|(加载|打开|获取)失败/;

/** The test's own clock is a script, which a page without scripts refuses. */
const BLOCKED_CLOCK = /^Blocked script/;
const FAILED_REQUEST =
  /^Failed to load resource|ERR_INTERNET_DISCONNECTED|NoReplyError|CloudApiError|Failed to (fetch|send heartbeat)/;

function collectErrors(phone: Page, { mayFail }: { mayFail: boolean }): string[] {
  const errors: string[] = [];
  phone.on('pageerror', error => errors.push(error.message));
  phone.on('console', line => {
    const text = line.text();
    const isExpected = BLOCKED_CLOCK.test(text) || (mayFail && FAILED_REQUEST.test(text));
    if (line.type() === 'error' && !isExpected) errors.push(`${text} (${line.location().url})`);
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
