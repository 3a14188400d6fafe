/** Opens any screen by its name, as a page or a push would. */
import type { Page } from '@playwright/test';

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
export const reachNavigator = (phone: Page) =>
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

export const openScreen = (phone: Page, name: string, params?: object) =>
  phone.evaluate(to => window.appNavigator.navigate(to.name, to.params), { name, params });

export const currentScreen = (phone: Page) =>
  phone.evaluate(() => window.appNavigator.getRootState().routes.at(-1)?.name ?? '');

/** Also answers what the screen has asked. */
export async function goHome(phone: Page): Promise<void> {
  const answers = phone.getByRole('alertdialog').getByRole('button');
  await phone.evaluate(() => window.appNavigator.resetRoot(window.homeState));
  while ((await answers.count()) > 0) await answers.first().click();
}

export async function signOut(phone: Page): Promise<void> {
  await openScreen(phone, 'Settings');
  await phone.getByRole('button', { name: '退出登录' }).click();
  await phone.getByRole('alertdialog').getByRole('button', { name: '退出登录' }).click();
  await phone.getByRole('tab', { name: '密码登录' }).waitFor();
}

/** These wait for another person, and say so. */
const WAITING = ['Meet', 'CallScreen'];

/** Undefined once the screen is in order. The phone's clock must be the test's. */
export async function complaintAbout(phone: Page): Promise<string | undefined> {
  await phone.clock.fastForward(2000);
  const name = await currentScreen(phone);
  const shows = async (role: 'progressbar' | 'button' | 'alertdialog', label?: RegExp) =>
    (await phone.getByRole(role, { name: label }).count()) > 0;
  // It has closed itself, or asks something first.
  if (['MainTabs', 'Login'].includes(name) || (await shows('alertdialog'))) return undefined;
  if (await phone.getByText('页面出错了').isVisible()) return 'could not be drawn';
  if (!WAITING.includes(name) && (await shows('progressbar'))) return 'is still loading';
  if (await shows('button', /^$/)) return 'has a button without a name';
  return (await shows('button', /返回|关闭|取消|挂断/)) ? undefined : 'has no way back';
}
