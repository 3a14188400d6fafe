/** The exported app for somebody whose friends post a lot. */
import { PEOPLE, signIn } from '../e2e/support/fixtures';
import { postsOf } from '../server/circle/feed/posts';
import { type Service, startService } from '../server/service';
import { type Measure, median } from './measure';
import { addModule, exportedApp, withBrowser } from './page';

const PAGE = 20;
/** In pages. The list fetches the next one before it is wanted. */
const HASTE = 3;
/** The figures are medians of so many. */
const SAMPLE = 5;
const END = 500 / PAGE + SAMPLE * HASTE;

export async function run(): Promise<Measure[]> {
  const service = await startService({ webRoot: exportedApp(), httpPorts: [0] });
  publish(service, (END + HASTE + 1) * PAGE);
  const { times, drawn } = await withBrowser(async page => {
    await page.goto(service.httpUrl);
    await page.getByRole('button', { name: '同意并继续' }).click();
    await signIn(page, '张伟');
    await page.getByRole('tab', { name: '我的' }).click();
    await page.getByRole('button', { name: '圈子' }).click();
    await page.getByRole('article').first().waitFor();
    const feed = await addModule<typeof import('./feed')>(page, 'bench/feed.ts');
    const times: number[] = [];
    for (let loaded = 1; loaded < END; loaded += HASTE) {
      times.push(await feed('scrollTo', textOf((loaded + HASTE) * PAGE)));
      // Whatever is still drawn would count for the next.
      await page.waitForTimeout(300);
    }
    await page.waitForTimeout(2000);
    return { times, drawn: await feed('postsDrawnByLike') };
  });
  await service.stop();
  return [
    {
      what: 'three pages of the circle after 500 posts, against the first ones',
      value: median(times.slice(-SAMPLE)),
      limit: median(times.slice(0, SAMPLE)),
      unit: 'ms',
      atMost: 1.5,
    },
    { what: 'what a like draws', value: drawn, limit: 1, unit: 'posts', atLeast: 1, atMost: 1 },
  ];
}

/** By its place in the feed. */
const textOf = (place: number) => `第 ${place} 条动态`;

function publish({ context }: Service, count: number): void {
  const author = context.accounts.byPhone(PEOPLE.张伟)?.id ?? '';
  const post = { author, createdAt: context.now(), media: [], named: [] };
  for (let place = count; place > 0; place -= 1) {
    postsOf(context).publish({ ...post, content: textOf(place), visibility: 'ALL_FRIENDS' });
  }
}
