/** The exported app with a long conversation on the phone. */
import type { Page } from '@playwright/test';
import { signIn } from '../e2e/support/fixtures';
import { openOffice, type TestOffice } from '../server/testing/office';
import { textTo } from '../server/testing/testPhone';
import { TypeuEnum } from '../src/im/connection/protocol';
import { EMOJI_FONT } from '../src/platform/input/emojiField.types';
import { inTurn, type Measure, median } from './measure';
import { addModule, exportedApp, openBlankPage, withBrowser } from './page';

/**
 * Messages on one page. It turns a number of messages into the count for `readBack`: 500 messages
 * are 25 pages.
 */
const PAGE = 20;
/** Six rows of eight. */
const EMOJI_IN_SIGHT = 48;

/**
 * `newest` is the text of the last message, handed to `openChat` with the name. `fillPhone` sets
 * it and `receive` replaces it, so it has to follow whatever is added to the chat.
 */
interface Chat {
  name: string;
  friendId: string;
  messages: number;
  newest?: string;
}

export async function run(): Promise<Measure[]> {
  const office = await openOffice({ webRoot: exportedApp() });
  const measures = await withBrowser(page => measureChats(page, office));
  await office.service.stop();
  return measures;
}

/**
 * The order of the measurements counts. `receive` leaves 100 more messages in a chat each time, so
 * everything that needs the empty chat to be empty comes before the burst.
 */
async function measureChats(page: Page, office: TestOffice): Promise<Measure[]> {
  const [own, li, wang, liu] = office.ids;
  const long: Chat = { name: '李娜', friendId: li, messages: 50_000 };
  const short: Chat = { name: '王芳', friendId: wang, messages: 20 };
  const empty: Chat = { name: '刘洋', friendId: liu, messages: 0 };
  await fillPhone(page, office, [long, short, empty]);
  const screen = await openApp(page, office);

  // Opens the chat, hands the opening time to `act` and goes back to the list, so that each
  // measurement starts from the same screen.
  async function inChat<Result>(
    chat: Chat,
    act: (opening: number) => Result | Promise<Result>,
  ): Promise<Result> {
    const result = await act(await screen('openChat', chat.name, chat.newest));
    await screen('leaveChat');
    return result;
  }
  const open = (chat: Chat) => inChat(chat, opening => opening);

  // Only the letter is timed. The older messages, 25 pages for 500, are loaded before it.
  const write = (chat: Chat, above: number) =>
    inChat(chat, async () => {
      if (above > 0) await screen('readBack', above / PAGE);
      return screen('writeLetter');
    });

  const receive = (chat: Chat) =>
    inChat(chat, async () => {
      const phone = await office.phone(chat.friendId);
      // Random texts, so that the last one cannot be mistaken for a message of an earlier round.
      const texts = Array.from({ length: 100 }, () => crypto.randomUUID());
      chat.newest = texts.at(-1) ?? '';
      // The wait begins before the first message is sent and is awaited after the last. Awaited
      // here, it would never end, as nothing would have been sent.
      const shown = screen('untilShown', chat.newest);
      for (const text of texts) phone.send(TypeuEnum.SINGLE_CHAT, textTo({ friendId: own }, text));
      const time = await shown;
      await phone.leave();
      return time;
    });

  // This time is thrown away, so that work done only at the very first opening is not charged to
  // the long chat.
  await open(long);
  const opening = await inTurn(7, { value: () => open(long), limit: () => open(short) });
  const drawing = await inTurn(7, { value: () => open(short), limit: () => open(empty) });
  const writing = await inTurn(5, { value: () => write(long, 500), limit: () => write(empty, 0) });
  const pages = await inChat(long, () => screen('readBack', 2000 / PAGE));
  const burst = await inTurn(11, { value: () => receive(long), limit: () => receive(empty) });
  const { panel, pictures, withEmoji } = await inChat(short, () => measureEmoji(page, screen));
  // Of the 100 pages read back, the last ten are compared with the first ten.
  const paging = { value: median(pages.slice(-10)), limit: median(pages.slice(0, 10)) };

  const unit = 'ms';
  return [
    { what: 'opening a chat of 50,000 messages, against one of 20', ...opening, unit, atMost: 1.5 },
    { what: 'opening a chat of 20 messages, against an empty one', ...drawing, unit },
    { what: 'a letter typed below 500 messages, against none', ...writing, unit, atMost: 1.5 },
    {
      what: 'a page of older messages after 2,000, against the first',
      ...paging,
      unit,
      atMost: 1.5,
    },
    { what: '100 messages arriving in a long chat, against a new one', ...burst, unit, atMost: 2 },
    { what: 'opening the emoji panel, against the toolbar', ...panel, unit, atMost: 2 },
    { what: 'emoji fetched for it, against those in sight', ...pictures, unit: 'files', atMost: 2 },
    { what: 'a letter typed behind 20 emoji, against none', ...withEmoji, unit, atMost: 1.5 },
  ];
}

async function measureEmoji(page: Page, screen: Awaited<ReturnType<typeof openApp>>) {
  const fetched = new Set<string>();
  // Listens before the panel opens for the first time. The set counts an address once, however
  // often the panel is opened again.
  page.on('request', request => request.url().includes('/3d_64/') && fetched.add(request.url()));
  const panel = await inTurn(7, {
    value: () => screen('openPanel', '表情', '嘿嘿'),
    limit: () => screen('openPanel', '更多功能', '相册'),
  });
  // One character from the emoji font's range, twenty times.
  const emoji = String.fromCodePoint(EMOJI_FONT.small).repeat(20);
  const withEmoji = await inTurn(5, {
    value: () => screen('writeLetter', emoji),
    limit: () => screen('writeLetter'),
  });
  // With 48 in sight and a factor of 2, up to 96 files may be fetched.
  return { panel, pictures: { value: fetched.size, limit: EMOJI_IN_SIGHT }, withEmoji };
}

/** The server knows nothing of these messages. */
async function fillPhone(page: Page, { ids, service }: TestOffice, chats: readonly Chat[]) {
  // A browser keeps stored data per origin. The page must therefore come from the same address
  // that `openApp` visits later, or the app would not find the messages.
  await openBlankPage(page, service.httpUrl);
  const call = await addModule<typeof import('./phoneData')>(page, 'bench/phoneData.ts');
  const newest = await call('fillPhone', ids[0], chats);
  // The page works on copies of the chats, so the newest texts come back as a list in the same
  // order and are entered here.
  for (const [at, chat] of chats.entries()) chat.newest = newest[at];
}

/**
 * Comes after `fillPhone`, so that the app starts with the messages in place. The helper module is
 * added last because a navigation discards whatever was loaded into the page.
 */
async function openApp(page: Page, { service }: TestOffice) {
  await page.goto(service.httpUrl);
  await page.getByRole('button', { name: '同意并继续' }).click();
  await signIn(page, '张伟');
  await page.getByRole('button', { name: '李娜会话' }).waitFor();
  return addModule<typeof import('./screen')>(page, 'bench/screen.ts');
}
