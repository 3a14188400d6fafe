/** A large file up and down, and a chat that is all pictures. */
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { signIn } from '../e2e/support/fixtures';
import { objectsOf } from '../server/objects/objects';
import { openOffice, type TestOffice } from '../server/testing/office';
import { MsgTypeCode } from '../src/core/messages/kinds';
import { asTexts } from '../src/core/read';
import { buildChatThumbnailUrl } from '../src/media/upload/thumbnailUrl';
import { inTurn, type Measure } from './measure';
import { addModule, exportedApp, openBlankPage, withBrowser } from './page';

const MESSAGES = 500;

export async function run(): Promise<Measure[]> {
  const office = await openOffice({ webRoot: exportedApp() });
  // The entries are awaited in order, each in a browser with a fresh profile, so neither inherits
  // a database or cache from the other.
  const measures = [
    await withBrowser(page => measureTransfer(page, office)),
    ...(await withBrowser(page => measurePictures(page, office))),
  ];
  await office.service.stop();
  return measures;
}

async function measureTransfer(page: Page, office: TestOffice): Promise<Measure> {
  await openBlankPage(page, office.service.httpUrl);
  const call = await addModule<typeof import('./transfers')>(page, 'bench/transfers.ts');
  // The file is 31,457,280 bytes and is prepared once, outside the timed rounds.
  await call('prepare', 30 * 1024 * 1024);
  // While Playwright watches requests, it copies every body.
  await page.unrouteAll();
  const { value } = await office.request(office.ids[0], '/common/getStsToken');
  const token = asTexts(
    value,
    'urlPrefix',
    'bucket',
    'accessKeyId',
    'accessKeySecret',
    'securityToken',
  );
  // Both ways use the same file and token. With seven rounds the median is the fourth fastest, so
  // a few slow ones do not move it.
  const times = await inTurn(7, {
    value: () => call('throughTheApp', token),
    limit: () => call('bare', token),
  });
  return {
    what: '30 MB up and down, against a bare PUT and GET',
    ...times,
    unit: 'ms',
    atMost: 1.5,
  };
}

async function measurePictures(page: Page, { ids, service }: TestOffice): Promise<Measure[]> {
  const [own, li, wang] = ids;
  const { context } = service;
  const size = { width: 1200, height: 800 };
  const jpeg = await sharp({ create: { ...size, channels: 3, background: 'teal' } })
    .jpeg()
    .toBuffer();
  // Every round adds a picture from one friend and a text from the other, so both chats are
  // equally long and differ only in what they show.
  for (let count = 0; count < MESSAGES; count += 1) {
    const to = { friendId: own };
    const url = objectsOf(context).put(jpeg, 'a.jpg');
    const content = JSON.stringify({ url, thumbnailUrl: buildChatThumbnailUrl(url, '', 'a.jpg') });
    context.im.post({ from: li, to, kind: MsgTypeCode.image, content, ext: size });
    context.im.post({ from: wang, to, content: `第 ${count} 条` });
  }
  // The same last words say when each chat is drawn.
  for (const from of [li, wang])
    context.im.post({ from, to: { friendId: own }, content: '就这些' });

  // A set of paths, so a picture that is fetched again counts once. Listening starts before the
  // page is opened, which includes whatever is fetched during sign-in.
  const fetched = new Set<string>();
  service.faults.onRequest(({ path }) => void (path.startsWith('/objects/') && fetched.add(path)));
  await page.goto(service.httpUrl);
  await page.getByRole('button', { name: '同意并继续' }).click();
  await signIn(page, '张伟');
  await page.getByRole('button', { name: '李娜会话' }).waitFor();
  const screen = await addModule<typeof import('./screen')>(page, 'bench/screen.ts');
  // The chat is left again after its time is known, so the next call starts outside it and leaving
  // is not measured.
  const open = async (name: string) => {
    const time = await screen('openChat', name, '就这些');
    await screen('leaveChat');
    return time;
  };
  // Must be finished before `fetched.size` is read below, which then covers all nine openings of
  // both chats. Its bound of 0.05 allows 25 different pictures out of 500.
  const times = await inTurn(9, { value: () => open('李娜'), limit: () => open('王芳') });
  return [
    {
      what: 'opening a chat of 500 pictures, against one of texts',
      ...times,
      unit: 'ms',
      atMost: 1.5,
    },
    {
      what: 'pictures fetched by then',
      value: fetched.size,
      limit: MESSAGES,
      unit: '',
      atMost: 0.05,
    },
  ];
}
