/** The exported app for somebody who knows everybody. */
import type { Page } from '@playwright/test';
import { PEOPLE, type Person, signIn } from '../e2e/support/fixtures';
import { friendshipsOf } from '../server/friends/friendships';
import { type Service, startService } from '../server/service';
import { inTurn, type Measure } from './measure';
import { addModule, exportedApp, withBrowser } from './page';

/**
 * With the 20 letters of `GIVEN` used twice, these 20 surnames make 8,000 different names, more
 * than the 5,000 people need.
 */
const SURNAMES = '张王李赵陈刘杨黄周吴徐孙马朱胡郭何高林罗';
const GIVEN = '伟芳娜敏静丽强磊军洋勇艳杰娟涛明超秀霞平';
/** Stands first in the list. */
const FIRST = '阿宝';

export async function run(): Promise<Measure[]> {
  // One server at two addresses. Browsers keep storage apart by port too, so both people stay
  // signed in side by side. Port 0 lets the system choose a free one.
  const service = await startService({ webRoot: exportedApp(), httpPorts: [0, 0] });
  const everybody = createPeople(service, 5000);
  befriend(service, '张伟', everybody);
  // The first 50 include the person at 0, so `FIRST` is in both lists and can be waited for in
  // either.
  befriend(service, '李娜', everybody.slice(0, 50));
  const [many = '', few = ''] = service.httpUrls;
  const times = await withBrowser(async page => {
    await setUp(page, many, '张伟');
    await setUp(page, few, '李娜');
    return inTurn(7, {
      value: () => openContacts(page, many),
      limit: () => openContacts(page, few),
    });
  });
  await service.stop();
  return [
    { what: 'the contacts tab with 5,000 friends, against 50', ...times, unit: 'ms', atMost: 1.5 },
  ];
}

function createPeople({ context }: Service, count: number): string[] {
  const pick = (letters: string, at: number) => letters.charAt(Math.floor(at) % letters.length);
  return Array.from({ length: count }, (_, at) => {
    // Counts like a number with base 20: the surname changes with each person, the second letter
    // every 20, the third every 400. Person 421 takes place 1 of each and is called 王芳芳.
    const name = pick(SURNAMES, at) + pick(GIVEN, at / 20) + pick(GIVEN, at / 400);
    const phone = String(15_000_000_000 + at);
    return context.accounts.create({ phone, nickname: at === 0 ? FIRST : name }).id;
  });
}

function befriend({ context }: Service, person: Person, friendIds: readonly string[]): void {
  const ownId = context.accounts.byPhone(PEOPLE[person])?.id ?? '';
  for (const id of friendIds) friendshipsOf(context).befriend(ownId, id);
}

/**
 * Done once per address before anything is timed. Waiting for `FIRST` makes sure that the friends
 * have reached the page.
 */
async function setUp(page: Page, address: string, person: Person): Promise<void> {
  await page.goto(address);
  await page.getByRole('button', { name: '同意并继续' }).click();
  await signIn(page, person);
  await page.getByRole('tab', { name: '通讯录' }).click();
  await page.getByRole('button', { name: FIRST }).waitFor();
}

/** For the first time after a start, when the app has come to rest. */
async function openContacts(page: Page, address: string): Promise<number> {
  await page.goto(address);
  await page.getByRole('tab', { name: '通讯录' }).waitFor();
  // Added again each time, since the navigation above dropped the module with the old page.
  const screen = await addModule<typeof import('./screen')>(page, 'bench/screen.ts');
  await page.waitForTimeout(4000);
  return screen('openTab', '通讯录', FIRST);
}
