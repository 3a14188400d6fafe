/** The exported app with a calendar of old series, and one of single events. */
import type { Page } from '@playwright/test';
import { type Person, signIn } from '../e2e/support/fixtures';
import { eventsOf } from '../server/schedules/events';
import { openOffice, type TestOffice } from '../server/testing/office';
import { DAY } from '../src/core/time/durations';
import { buildRRuleString } from '../src/schedules/recurrence/rule';
import { type Measure, median } from './measure';
import { addModule, exportedApp, withBrowser } from './page';

const EVENTS = 200;
const MONTHS = 9;

export async function run(): Promise<Measure[]> {
  const office = await openOffice({ webRoot: exportedApp() });
  fillCalendars(office);
  // Each person gets a browser with a fresh profile, and the two run one after the other, so
  // neither slows the other or leaves it anything cached.
  const timeOf = (person: Person) => withBrowser(page => leaf(page, office, person));
  const [value, limit] = [await timeOf('张伟'), await timeOf('李娜')];
  await office.service.stop();
  const what = 'a month of 200 weekly series begun years ago, against one of 200 single events';
  return [{ what, value, limit, unit: 'ms', atMost: 3 }];
}

async function leaf(page: Page, { service }: TestOffice, person: Person): Promise<number> {
  await page.goto(service.httpUrl);
  await page.getByRole('button', { name: '同意并继续' }).click();
  await signIn(page, person);
  await page.getByRole('tab', { name: '应用' }).click();
  await page.getByRole('button', { name: '日程', exact: true }).click();
  await page.getByRole('button', { name: '下个月' }).waitFor();
  const screen = await addModule<typeof import('./screen')>(page, 'bench/screen.ts');
  const times: number[] = [];
  // Every call moves one month further, so the nine times belong to nine different months.
  // `fillCalendars` fills just as many, and the median is the fifth fastest.
  while (times.length < MONTHS) times.push(await screen('nextMonth'));
  return median(times);
}

function fillCalendars({ service: { context }, ids: [withSeries, withSingles] }: TestOffice): void {
  const events = eventsOf(context);
  const plan = (organizerId: string, start: number) => ({
    ...events.blank(organizerId),
    title: '例会',
    timezone: 'Asia/Shanghai',
    startsAt: new Date(start).toISOString(),
    endsAt: new Date(start + DAY / 24).toISOString(),
  });
  // Taken once, so that all events are laid out from the same moment.
  const now = new Date();
  for (let count = 0; count < EVENTS; count += 1) {
    // The first series begins 1,095 days ago and the last 1,294. Starting a day apart, they spread
    // over all days of the week.
    const series = plan(withSeries, now.getTime() - (3 * 365 + count) * DAY);
    const recurrenceRule = buildRRuleString({ frequency: 'WEEKLY' }, series.startsAt);
    events.put({ ...series, isRecurring: true, recurrenceRule });
    for (let ahead = 1; ahead <= MONTHS; ahead += 1) {
      // Days run from 1 to 28, which every month has. With 200 events, the first four days get
      // eight and the others seven. A month past December carries over into the next year, so
      // `ahead` needs no check.
      const day = new Date(now.getFullYear(), now.getMonth() + ahead, 1 + (count % 28), 12);
      events.put(plan(withSingles, day.getTime()));
    }
  }
}
