/** A history on its way from one page to another, through the relay. */
import type { Page } from '@playwright/test';
import { openOffice } from '../server/testing/office';
import { inTurn, type Measure, median } from './measure';
import { addModule, openBlankPage, withBrowser } from './page';

const FILE_SIZE = 30_000_000;
const MESSAGES = 100_000;

export async function run(): Promise<Measure[]> {
  // Two addresses, because a browser keeps storage apart by origin. The two pages share one
  // browser context and still have a database each.
  const { service, ids, token } = await openOffice({ httpPorts: [0, 0] });
  const [one = '', other = ''] = service.httpUrls;
  try {
    return await withBrowser(async page => {
      const source = await openPhone(page, one);
      await source('signIn', ids[0], await token(ids[0]));
      const target = await openPhone(await page.context().newPage(), other);
      // The order is free of leftovers: `holdMessages` empties the source before it fills it, so
      // the file is gone when the messages move.
      return [...(await moveFile(source, target)), await moveMessages(source, target)];
    });
  } finally {
    await service.stop();
  }
}

async function openPhone(page: Page, origin: string) {
  // A page that the test has made up counts as a stranger's to loopback.
  await page.context().grantPermissions(['local-network-access'], { origin });
  await openBlankPage(page, origin);
  return addModule<typeof import('./movingPhone')>(page, 'bench/movingPhone.ts');
}
type Phone = Awaited<ReturnType<typeof openPhone>>;

async function moveFile(source: Phone, target: Phone): Promise<Measure[]> {
  // Asking also starts the measurement anew on both pages. `moveFile` therefore asks once before a
  // transfer, to drop what came earlier, and once after it.
  const longestHold = async () =>
    Math.max(await source('longestHold'), await target('longestHold'));
  const holds: number[] = [];
  await source('holdFile', FILE_SIZE);
  const times = await inTurn(5, {
    async value() {
      await target('empty');
      await longestHold();
      const { time, successFiles } = await target('receive', await source('offer'));
      // Without this check, a transfer that ended without the file would pass for a very fast one.
      if (successFiles !== 1) throw new Error('The file has not arrived');
      holds.push(await longestHold());
      return time;
    },
    limit: async () => target('receiveRaw', await source('offerRaw', FILE_SIZE)),
  });
  // Bytes per millisecond divided by 1,000 are megabytes per second: 30,000,000 bytes in 3,000 ms
  // make 10. In the second figure the limit is the median transfer time, so 0.05 of 3,000 ms
  // allows a hold of 150 ms.
  return [
    {
      what: 'moving a file of 30 MB, against raw bytes',
      value: FILE_SIZE / 1000 / times.value,
      limit: FILE_SIZE / 1000 / times.limit,
      unit: 'MB per second',
      atLeast: 0.2,
    },
    {
      what: 'longest hold of a screen meanwhile, against the whole time',
      value: median(holds),
      limit: times.value,
      unit: 'ms',
      atMost: 0.05,
    },
  ];
}

async function moveMessages(source: Phone, target: Phone): Promise<Measure> {
  await source('holdMessages', MESSAGES);
  const rates = await inTurn(3, {
    // Counts the messages reported as new, not those offered, so missing ones lower the rate.
    async value() {
      await target('empty');
      const { time, newMessages } = await target('receive', await source('offer'));
      return (newMessages * 1000) / time;
    },
    // Runs on the target as well, which empties itself first, so both figures come from the same
    // page's database.
    limit: async () => (MESSAGES * 1000) / (await target('holdMessages', MESSAGES)),
  });
  return {
    what: 'moving 100,000 messages, against a bulk insert',
    ...rates,
    unit: 'rows per second',
    atLeast: 0.5,
  };
}
