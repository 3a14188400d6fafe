import { useAuthStore } from '../../auth/authStore';
import { syncEmitter } from '../../core/events';
import { messageDAO, sessionDAO, sqliteService } from '../../storage';
import { database } from '../../storage/database/sqliteService';
import { expectGaps, historyGapDAO } from '../../storage/messages/historyGapDAO';
import { useMessageStore } from '../messages/messageStore';
import { handleMessagePage, handleSessionPage, readPagedMessage } from './pageHandlers';

const OWN = '1000000000000000001';
const FRIEND = '1000000000000000002';
const syncSessions = jest.fn();

beforeEach(async () => {
  for (const level of ['debug', 'error'] as const) jest.spyOn(console, level).mockImplementation();
  await sqliteService.init();
  useAuthStore.setState({ user: { id: OWN, username: OWN }, isAuthenticated: true });
});

afterEach(async () => {
  await sqliteService.deleteDatabase();
  useMessageStore.getState().reset();
  syncSessions.mockClear();
  jest.restoreAllMocks();
});

describe('conversations', () => {
  const friendId = `${FRIEND}-4`; // As one of their devices signs in.
  const row = (over: object) => ({ id: '1', userId: OWN, friendId, unreadNum: 3, ...over });

  test('are stored; the open one has nothing unread, a preview never shows an extra', async () => {
    useMessageStore.getState().setCurrentConversation(FRIEND);
    const image = { msgType: 2, content: '{"url":"u"}__MSG_EXT__{}' };
    const other = row({ id: '2', friendId: '3', updatedAt: '2026-03-01 07:00:00', ...image });
    await handleSessionPage({ value: { data: [row({}), other] } }, { syncSessions });

    expect(await sessionDAO.getSessionByFriendId(OWN, FRIEND)).toMatchObject({ unread_num: 0 });
    expect(await sessionDAO.getSessionByFriendId(OWN, '3')).toMatchObject({
      unread_num: 3,
      content: '[图片]',
      updated_at: '2026-02-28T23:00:00.000Z',
    });
  });

  test.each([null, '待定'])('keep their place when a page dates them %j', async unknown => {
    const place = '2026-02-28T23:00:00.000Z';
    for (const updatedAt of [place, unknown]) {
      await handleSessionPage({ value: { data: [row({ updatedAt })] } }, { syncSessions });
    }
    expect(await sessionDAO.getSessionById('1')).toMatchObject({ updated_at: place });
  });

  test.each([
    [{ pageNo: 1, pageSize: 10, total: 25 }, ['0', true, 2, 10]],
    [{ pageNo: 3, pageSize: 10, total: 25 }, undefined],
    [{ pageNo: 50, pageSize: 10, total: 900 }, undefined],
    [{}, undefined],
  ])('after the page %j the next is asked for', async (page, request) => {
    const data = [row({ id: null }), row({})]; // One can’t be read.
    await handleSessionPage({ value: { ...page, data } }, { syncSessions });
    expect(syncSessions.mock.calls[0]).toEqual(request);
  });
});

describe('messages', () => {
  const row = (over: object) => ({
    id: '7',
    msgFrom: `${FRIEND}-4`,
    msgTo: OWN,
    msgSeq: '1234567890123456789',
    msgContent: 'hello',
    fingerPrint: 'fp-1',
    ...over,
  });
  const combineId = `${OWN}-${FRIEND}`;

  /** What was announced while the pages were handled. */
  async function handle(...pages: unknown[]) {
    const announced = jest.fn();
    const stop = syncEmitter.on('messageSyncComplete', announced);
    for (const page of pages) await handleMessagePage(page);
    stop();
    return announced.mock.calls;
  }

  test('are stored once, also without a fingerprint, and never undo a recall', async () => {
    const unnamed = row({ id: '8', fingerPrint: null, msgContent: 'old' });
    const page = { value: { data: [row({}), unnamed, row({ msgContent: 'later' })] } };
    await handle(page, page);
    await messageDAO.markRecalled('fp-1');
    await handle(page);

    const stored = await messageDAO.getMessagesByCombineId(combineId);
    expect(stored.map(message => [message.finger_print, message.is_recall])).toEqual(
      expect.arrayContaining([
        ['fp-1', 1],
        ['srv:8', 0],
      ]),
    );
    expect(stored).toHaveLength(2);
  });

  test('a page is announced to whoever waits for it, also when it is empty', async () => {
    const page = { friendId: `${FRIEND}-4`, direction: 'BEFORE', hasMoreBefore: true };
    const meta = expect.objectContaining({ direction: 'BEFORE', hasMoreBefore: true });
    expect(await handle({ value: { ...page, data: [] } }, { value: { data: [row({})] } })).toEqual([
      [FRIEND, meta],
      // It doesn't say whether there are older ones: the chat has to ask.
      [combineId, expect.objectContaining({ direction: 'LATEST', hasMoreBefore: true })],
    ]);
  });

  test.each([{ friendId: FRIEND }, {}])(
    'a page of %j leaves nothing missing above its oldest message',
    async named => {
      await expectGaps(database(), { combineId });
      const data = [row({ fingerPrint: 'fp-2', msgSeq: '1234567890123456790' }), row({})];
      await handle({ value: { ...named, data, hasMoreBefore: true } });
      expect(await historyGapDAO.get({ combineId })).toEqual({ below: '1234567890123456789' });
    },
  );

  test.each([
    ['1767571200000', undefined, '2026-01-05 08:00:00'],
    ['2026-01-05 08:00:00', undefined, '2026-01-05 08:00:00'],
    [undefined, '1767571200000', '2026-01-05 08:00:00'],
    // A sequence of 19 digits is no time: the message counts as sent now.
    [undefined, '1234567890123456789', expect.stringMatching(/^20\d\d-/)],
  ])('the time %s with the sequence %s', (sendTime, msgSeq, expected) => {
    expect(readPagedMessage(row({ sendTime, msgSeq }))?.send_time).toEqual(expected);
  });
});
