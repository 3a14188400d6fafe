/** What 张伟 reads of a conversation that his phone does not hold whole. */

import { setTimeout as wait } from 'node:timers/promises';
import { setActivity } from '../../../test/doubles/activity';
import { signIn, startPhone } from '../../../test/phone';
import { completeAuthentication } from '../../auth/completeAuthentication';
import { clearLocalAuth } from '../../auth/signOut';
import { TypeuEnum } from '../../im/connection/protocol';
import { messageDAO, syncDAO } from '../../storage';
import { syncRuntime } from '../../storage/sync/syncRuntime';

jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../../platform/network/reachability', () => ({
  reachability: { subscribe: () => () => {} },
}));
jest.mock('../../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));

let phone: Awaited<ReturnType<typeof startPhone>>;

beforeAll(async () => {
  for (const level of ['debug', 'warn'] as const) jest.spyOn(console, level).mockImplementation();
  phone = await startPhone({ seed: 'people' });
  const { getGlobalTCPManager } = await import('../../im/connection/coordinator');
  const manager = getGlobalTCPManager();
  const syncMessages = manager.syncMessages.bind(manager);
  // A server may give shorter pages than it is asked for.
  jest
    .spyOn(manager, 'syncMessages')
    .mockImplementation((direction, cursor, _, ...place) =>
      syncMessages(direction, cursor, 13, ...place),
    );
});
afterAll(() => phone.stop());

async function until(isTrue: () => unknown) {
  for (const end = Date.now() + 8000; !(await isTrue()); await wait(5)) {
    if (Date.now() > end) throw new Error(`never: ${isTrue}`);
  }
}

/** The friend with this number writes the first texts. */
async function hear(friendsNumber: string, first: number) {
  const { accounts, im } = phone.service.context;
  const from = accounts.byPhone(friendsNumber)?.id ?? '';
  const texts = Array.from({ length: 300 }, (_, at) => `${from} ${at}`);
  const post = (content: string) =>
    im.post({ from, to: { friendId: phone.own }, content, fingerprint: content });
  const isStored = (at: number) => messageDAO.getMessageByFingerprint(texts[at] ?? '');
  texts.slice(0, first).forEach(post);
  await until(() => isStored(first - 1));
  return { from, texts, isStored, hearRest: () => texts.slice(first).forEach(post) };
}

/** Opens the chat as its screen does. */
async function open(from: string, openAt?: string) {
  const { conversationWith } = await import('./openConversation');
  const conversation = conversationWith({ id: from, isGroup: false });
  const leave = conversation.subscribe(() => {});
  await conversation.load(openAt);
  const shown = () => conversation.getState().messages.map(({ content }) => content);
  return { conversation, shown, leave };
}

// He was signed out while somebody else used the phone, and more came than a snapshot brings.
test.each([
  ['scrolls there', '13800000003', false],
  ['opens the chat at an older message', '13800000004', true],
])('the messages in between come when he %s', async (_, friendsNumber, opensAtOldest) => {
  const { from, texts, isStored, hearRest } = await hear(friendsNumber, 40);
  await clearLocalAuth();
  await until(() => !phone.service.context.im.isOnline(phone.own));
  await syncDAO.ensureCursorOwner(phone.friend);
  hearRest();
  await completeAuthentication(await signIn('13800000001'));
  await until(() => isStored(299));
  expect(await isStored(99)).toBeNull();

  const { conversation, shown, leave } = await open(from, opensAtOldest ? texts[0] : undefined);
  while (!opensAtOldest && conversation.getState().hasMore) {
    await conversation.loadMore();
    expect(shown()).toEqual(texts.slice(-shown().length));
  }
  await until(() => shown().length === texts.length);
  expect(shown()).toEqual(texts);
  leave();
});

test('a chat that had shown everything stays whole after a long absence', async () => {
  const { im } = phone.service.context;
  const { from, texts, isStored, hearRest } = await hear('13800000005', 40);
  const { conversation, shown, leave } = await open(from);
  const readAll = async () => {
    while (conversation.getState().hasMore) await conversation.loadMore();
  };
  await readAll();
  expect(shown()).toEqual(texts.slice(0, 40));

  setActivity('background');
  await until(() => !im.isOnline(phone.own));
  hearRest();
  im.forgetChanges(phone.own);
  // A slow line: what comes is stored, and shown, piece by piece.
  const slowDown = phone.service.faults.onPacket(({ typeu }, { direction }) =>
    typeu === TypeuEnum.SYNC_DELTA_PAGE && direction === 'out' ? { delay: 120 } : undefined,
  );
  setActivity('active');
  await until(() => isStored(299));
  slowDown();
  await until(() => shown().at(-1) === texts[299]);
  await readAll();
  expect(shown()).toEqual(texts);
  leave();
});

test('who deletes all that the phone holds can read what is older', async () => {
  const { from, texts } = await hear('13800000006', 100);
  // What is still being synchronised would come back.
  await syncRuntime.run();
  // As on a new phone, which was given the newest only.
  for (const text of texts.slice(0, 60)) await messageDAO.deleteMessage(text);
  const { conversation, shown, leave } = await open(from);
  for (const newest of [99, 79]) {
    await until(() => shown().at(-1) === texts[newest]);
    await conversation.remove(shown().map(String));
  }
  leave();

  const again = await open(from);
  await until(() => again.shown().at(-1) === texts[59]);
  again.leave();
});
