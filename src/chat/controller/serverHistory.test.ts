/** 张伟 was signed out while somebody else used the phone, and more came than a snapshot brings. */

import { setTimeout as wait } from 'node:timers/promises';
import { signIn, startPhone } from '../../../test/phone';
import { completeAuthentication } from '../../auth/completeAuthentication';
import { clearLocalAuth } from '../../auth/signOut';
import { messageDAO, syncDAO } from '../../storage';

jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../../platform/network/reachability', () => ({
  reachability: { subscribe: () => () => {} },
}));
jest.mock('../../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));

let phone: Awaited<ReturnType<typeof startPhone>>;

beforeAll(async () => {
  for (const level of ['debug', 'warn'] as const) jest.spyOn(console, level).mockImplementation();
  phone = await startPhone({ seed: 'people' });
});
afterAll(() => phone.stop());

async function until(isTrue: () => unknown) {
  for (const end = Date.now() + 8000; !(await isTrue()); await wait(5)) {
    if (Date.now() > end) throw new Error(`never: ${isTrue}`);
  }
}

test.each([
  ['scrolls there', '13800000003', false],
  ['opens the chat at an older message', '13800000004', true],
])('the messages in between come when he %s', async (_, friendsNumber, opensAtOldest) => {
  const { accounts, im } = phone.service.context;
  const from = accounts.byPhone(friendsNumber)?.id ?? '';
  const texts = Array.from({ length: 300 }, (_, at) => `${from} ${at}`);
  const post = (content: string) =>
    im.post({ from, to: { friendId: phone.own }, content, fingerprint: content });
  const isStored = (at: number) => messageDAO.getMessageByFingerprint(texts[at] ?? '');

  texts.slice(0, 40).forEach(post);
  await until(() => isStored(39));
  await clearLocalAuth();
  await until(() => !im.isOnline(phone.own));
  await syncDAO.ensureCursorOwner(phone.friend);
  texts.slice(40).forEach(post);
  await completeAuthentication(await signIn('13800000001'));
  await until(() => isStored(299));
  expect(await isStored(99)).toBeNull();

  const { conversationWith } = await import('./openConversation');
  const conversation = conversationWith({ id: from, isGroup: false });
  const shown = () => conversation.getState().messages.map(({ content }) => content);
  const leave = conversation.subscribe(() => {});
  await conversation.load(opensAtOldest ? texts[0] : undefined);
  while (!opensAtOldest && conversation.getState().hasMore) {
    await conversation.loadMore();
    expect(shown()).toEqual(texts.slice(-shown().length));
  }
  await until(() => shown().length === texts.length);
  expect(shown()).toEqual(texts);
  leave();
});
