import { setActivity } from '../../../test/doubles/activity';
import { useAuthStore } from '../../auth/authStore';
import { useSettingsStore } from '../../core/device/settings';
import { syncEmitter } from '../../core/events';
import { setNavigationRef } from '../../core/navigation/navigation';
import { showAlert } from '../../platform/dialogs/alert';
import { MessageLocalStatus, messageDAO, sessionDAO, sqliteService } from '../../storage';
import type { ChatMessage } from '../connection/types';
import { useMessageBannerStore } from '../messages/banner';
import { useMessageStore } from '../messages/messageStore';
import { playSound } from '../messages/notificationSounds';
import { useFriendStore } from '../people/friendStore';
import { createMessageHandler } from './messages';
import { applyMessageAck } from './receipts';

jest.mock('../messages/notificationSounds', () => ({ playSound: jest.fn() }));
jest.mock('../../platform/dialogs/alert', () => ({ showAlert: jest.fn() }));
jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));

const OWN = '1000000000000000001';
const FRIEND = '1000000000000000002';
const GROUP = '1000000000000000003';

let count = 0;
const aMessage = (over: Partial<ChatMessage> = {}): ChatMessage => {
  count += 1;
  return {
    id: `fp-${count}`,
    type: 'text',
    content: `message ${count}`,
    senderId: FRIEND,
    receiverId: OWN,
    conversationId: FRIEND,
    timestamp: Date.UTC(2026, 0, 5) + count * 1000,
    status: 'sent',
    isGroup: false,
    ...over,
  };
};
const inGroup = { isGroup: true, receiverId: GROUP, conversationId: GROUP };

let syncSessions: jest.Mock;
let handler: ReturnType<typeof createMessageHandler>;
/** What arrives in one turn, until it is stored. */
async function arrive(...messages: unknown[]) {
  for (const message of messages) handler.receive(message);
  await handler.settled();
}

const lookAt = (name: string, params?: object) =>
  setNavigationRef({
    isReady: () => true,
    getCurrentRoute: () => ({ name, params }),
    getRootState: () => undefined,
    navigate() {},
  });

const sessionOf = (id: string) => sessionDAO.getSessionByFriendId(OWN, id);

beforeEach(async () => {
  for (const level of ['debug', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation();
  }
  await sqliteService.init();
  useAuthStore.setState({ user: { id: OWN, username: OWN }, isAuthenticated: true });
  syncSessions = jest.fn();
  handler = createMessageHandler({ syncSessions });
  lookAt('Mine');
});

afterEach(async () => {
  await sqliteService.deleteDatabase();
  useMessageStore.getState().reset();
  useFriendStore.getState().clear();
  useMessageBannerStore.getState().hideBanner();
  jest.mocked(playSound).mockClear();
  jest.restoreAllMocks();
});

test('a message is in the store, the database and the conversation, and is announced', async () => {
  const message = aMessage({ extra: { isAi: true }, serverId: '9007199254740993' });
  await arrive(message);

  expect(useMessageStore.getState().messages[FRIEND]).toEqual([message]);
  expect(await messageDAO.getMessageByFingerprint(message.id)).toMatchObject({
    msg_from: FRIEND,
    combine_id: `${OWN}-${FRIEND}`,
    group_id: null,
    ext: '{"isAi":true}',
    server_id: '9007199254740993',
    local_status: 1,
  });
  expect(await sessionOf(FRIEND)).toMatchObject({ content: message.content, unread_num: 1 });
  expect(useMessageBannerStore.getState().banner).toMatchObject({
    conversationId: FRIEND,
    content: message.content,
  });
  expect(playSound).toHaveBeenCalledWith('cute');
  expect(syncSessions).toHaveBeenCalledTimes(1);
});

test('a message that comes twice counts once', async () => {
  const message = aMessage();
  await arrive(message, message);
  await arrive(message);
  expect(useMessageStore.getState().messages[FRIEND]).toHaveLength(1);
  expect(await sessionOf(FRIEND)).toMatchObject({ unread_num: 1 });
});

test('a burst is handled together, and each message of it counts', async () => {
  const announced = jest.fn();
  const stop = syncEmitter.on('sessionsChanged', announced);
  const drawn = jest.fn();
  const unsubscribe = useMessageStore.subscribe(drawn);
  const burst = Array.from({ length: 100 }, () => aMessage());
  await arrive(...burst, aMessage({ ...inGroup, content: 'last' }));
  stop();
  unsubscribe();

  expect(await sessionOf(FRIEND)).toMatchObject({
    unread_num: 100,
    content: burst.at(-1)?.content,
  });
  expect(await messageDAO.getMessagesByGroupId(GROUP)).toHaveLength(1);
  expect(useMessageBannerStore.getState().banner).toMatchObject({ isGroup: true, content: 'last' });
  expect([announced, drawn, playSound].map(fn => jest.mocked(fn).mock.calls.length)).toEqual([
    1, 1, 1,
  ]);
});

test.each([
  ['the user wrote on another device', aMessage({ senderId: `${OWN}-3` }), 'Mine'],
  ['the user is looking at', aMessage(), 'ChatRoom'],
  ["the user's own call has left", aMessage({ extra: { customType: 5, knownTo: [OWN] } }), 'Mine'],
])('a message that %s needs no attention', async (_, message, route) => {
  lookAt(route, { sessionId: `${FRIEND}-4` });
  await arrive(message);
  expect(await sessionOf(FRIEND)).toMatchObject({ content: message.content, unread_num: 0 });
  expect(useMessageBannerStore.getState().banner).toBeNull();
  expect(playSound).toHaveBeenCalledWith('none');
});

test('exactly one setting decides about the sound', async () => {
  const friend = { id: '1', name: '', status: 'normal', starMark: 1 } as const;
  useFriendStore.getState().setFriends([{ ...friend, userId: FRIEND }]);
  useSettingsStore.setState({ specialSound: 'none', mentionSound: 'crisp' });
  const mention = { mentions: [{ userId: OWN, nickname: '' }] };
  await arrive(aMessage());
  await arrive(aMessage({ ...inGroup, extra: mention }));
  await arrive(aMessage({ ...inGroup }));
  expect(jest.mocked(playSound).mock.calls).toEqual([['none'], ['crisp'], ['cute']]);
});

test.each([
  null,
  { groupId: GROUP, message: 'a push without an event of its own' },
  aMessage({ content: 7 as never }),
  aMessage({ type: 'melody' as never }),
  aMessage({ timestamp: Number.NaN }),
  aMessage({ extra: [] as never }),
])('what is no message changes nothing: %j', async message => {
  await arrive(message);
  expect(useMessageStore.getState().conversations).toEqual([]);
  expect(syncSessions).not.toHaveBeenCalled();
});

test('a full phone says why nothing comes, once until the app is looked at again', async () => {
  const full = new Error('database or disk is full');
  jest.spyOn(sqliteService.getDatabase(), 'transaction').mockRejectedValue(full);
  await arrive(aMessage());
  await arrive(aMessage());
  expect(jest.mocked(showAlert).mock.calls).toEqual([
    ['无法接收新消息', '存储空间不足，请清理后重试'],
  ]);
  setActivity('background');
  setActivity('active');
  await arrive(aMessage());
  expect(showAlert).toHaveBeenCalledTimes(2);
});

test('a recall finds the message that came just before it', async () => {
  const message = aMessage();
  handler.receive(message);
  handler.recall(message.id);
  await handler.settled();
  expect(await messageDAO.getMessageByFingerprint(message.id)).toMatchObject({ is_recall: 1 });
  expect(useMessageStore.getState().messages[FRIEND]).toMatchObject([
    { type: 'action', content: '撤回了一条消息' },
  ]);
  expect(await sessionOf(FRIEND)).toMatchObject({
    content: '撤回了一条消息',
    msg_type: 5,
    unread_num: 1,
  });
});

test('the list says so of an own message whose receiver only the key of its chat names', async () => {
  await arrive(aMessage());
  const own = { finger_print: 'own', msg_from: `${OWN}-4`, msg_to: '', msg_seq: '9', msg_type: 0 };
  await messageDAO.insert({
    ...own,
    combine_id: `${OWN}-${FRIEND}`,
    send_time: '2030-01-05 10:00:00',
    local_status: MessageLocalStatus.COMPLETED,
  });
  handler.recall('own');
  await handler.settled();
  expect(await sessionOf(FRIEND)).toMatchObject({ content: '撤回了一条消息' });
});

test('an accepted message takes the sequence of the server', async () => {
  const message = aMessage({ status: 'sending' });
  await arrive(message);
  await applyMessageAck(message.id, '1234567890123456789');
  expect(await messageDAO.getMaxSeqByCombineId(`${OWN}-${FRIEND}`)).toBe('1234567890123456789');
  expect(useMessageStore.getState().messages[FRIEND]?.[0]?.status).toBe('sent');
});
