/** Phones in a browser, each at an address of its own, and the service that they talk to. */
import { test as base, expect, type Page } from '@playwright/test';
import { PASSWORD } from '../../server/seed';
import { type Service, startService } from '../../server/service';
import { PEOPLE, type Person } from './people';

export { PEOPLE, type Person };

interface Fixtures {
  service: Service;
  /** Signed out; the privacy question is answered. */
  phone: Page;
  /** Signs a person in on a phone of their own. */
  phoneOf(person: Person): Promise<Page>;
}

export const test = base.extend<Fixtures>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the first parameter's names
  service: async ({}, use) => {
    const service = await startService({
      webRoot: process.env.WEB_ROOT ?? 'dist',
      httpPorts: [0, 0],
      seed: 'people and conversations',
      settings: { env: 'test' },
    });
    await use(service);
    await service.stop();
  },

  phone: async ({ service, page }, use) => {
    await open(page, service.httpUrl);
    await use(page);
  },

  phoneOf: async ({ service, browser, contextOptions }, use) => {
    const contexts: { close(): Promise<void> }[] = [];
    await use(async person => {
      const context = await browser.newContext(contextOptions);
      contexts.push(context);
      const page = await context.newPage();
      await open(page, service.httpUrls[contexts.length % service.httpUrls.length] ?? '');
      await signIn(page, person);
      return page;
    });
    await Promise.all(contexts.map(context => context.close()));
  },
});

export async function open(page: Page, address: string): Promise<void> {
  await page.addInitScript(cutSocketsWhenOffline);
  await page.goto(address);
  await page.getByRole('button', { name: '同意并继续' }).click();
}

/** `setOffline` refuses new connections only; a network that is lost takes the open ones with it. */
function cutSocketsWhenOffline(): void {
  window.WebSocket = class extends WebSocket {
    constructor(...args: ConstructorParameters<typeof WebSocket>) {
      super(...args);
      // Any code but the service's own for a phone that it sends away for good.
      addEventListener('offline', () => this.close(3000));
    }
  };
}

export async function signIn(page: Page, person: Person, password = PASSWORD): Promise<void> {
  await page.getByRole('tab', { name: '密码登录' }).click();
  await page.getByRole('textbox', { name: '手机号' }).fill(PEOPLE[person]);
  await page.getByRole('textbox', { name: '密码' }).fill(password);
  await page.getByRole('checkbox').check();
  await page.getByRole('button', { name: '登录', exact: true }).click();
  await page.getByRole('tab', { name: '首页' }).waitFor();
}

/** Into the conversation that is open. */
export async function write(phone: Page, text: string): Promise<void> {
  await phone.getByRole('textbox', { name: '消息输入框' }).fill(text);
  await phone.keyboard.press('Enter');
}

/** On the sender's phone it counts as written long before. */
export async function untilTaken({ context: { database } }: Service, text: string): Promise<void> {
  const taken = database.prepare('SELECT count(*) AS count FROM im_message WHERE content = ?');
  await expect.poll(() => taken.get(text)?.count).toBe(1);
}

/** Waits until the phone has its own copy of the whole app, and gives the files of it. */
export async function untilKeptWhole(phone: Page, service: Service): Promise<string[]> {
  const files: string[] = await (await fetch(`${service.httpUrl}/files.json`)).json();
  const missing = () =>
    phone.evaluate(
      async all => {
        const kept = await Promise.all(all.map(file => caches.match(file)));
        return all.filter((_, index) => !kept[index]);
      },
      [...files, '/pcm-worklet.js'],
    );
  await expect.poll(missing).toEqual([]);
  return files;
}

export { expect };
