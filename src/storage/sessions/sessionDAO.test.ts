import { syncEmitter } from '../../core/events';
import { sqliteService } from '../database/sqliteService';
import { friendDAO } from '../people/friendDAO';
import { groupDAO } from '../people/groupDAO';
import type { ServerSession } from './serverSessions';
import { sessionDAO } from './sessionDAO';

const ME = '10';
const GROUP = '1234567890123456789';
const ANN = { userId: ME, friendId: '9' };
const TEAM = { userId: ME, groupId: GROUP };
const hello = { content: 'hello', msgType: 0, msgSeq: '1' };

const withAnn = () => sessionDAO.getSessionByFriendId(ME, '9');
const aPage = (over: Partial<ServerSession> = {}): ServerSession => ({
  id: '9000000000000000001',
  user_id: ME,
  friend_id: '9',
  content: 'from the server',
  unread_num: 0,
  updated_at: '2024-05-01T10:00:00.000Z',
  ...over,
});

beforeEach(() => sqliteService.init());
afterEach(() => sqliteService.deleteDatabase());

test('a message creates its conversation, shows a hidden one, and counts unless it was read', async () => {
  await friendDAO.insertOrUpdate({ user_id: ME, friend_id: '9', name: ' Ann ', remark: 'Sister' });
  await sessionDAO.updateLastMessageByConversation({ ...ANN, ...hello, time: 1714557600000 });
  const created = await withAnn();
  expect(created).toMatchObject({
    nickname: 'Ann',
    remark: 'Sister',
    unread_num: 1,
    content: 'hello',
    updated_at: '2024-05-01T10:00:00.000Z',
  });

  await sessionDAO.deleteSession(created?.id ?? '');
  expect(await sessionDAO.getTotalUnreadCount(ME)).toBe(0);
  await sessionDAO.updateLastMessageByConversation({ ...ANN, ...hello, content: 'anybody?' });
  await sessionDAO.updateLastMessageByConversation({ ...ANN, ...hello, isRead: true });
  expect(await withAnn()).toMatchObject({ id: created?.id, unread_num: 2, status: 1 });

  await sessionDAO.updateMute(created?.id ?? '', 1);
  await sessionDAO.updateLastMessageByConversation({ ...TEAM, ...hello });
  expect(await sessionDAO.getTotalUnreadCount(ME)).toBe(3);
});

test('a sent message brings the conversation up with its preview, in the words of its sender', async () => {
  await sessionDAO.updateLastMessageByConversation({ ...ANN, ...hello });
  const extra = JSON.stringify({
    customType: 5,
    callType: 'audio',
    result: 'cancelled',
    duration: 0,
  });
  await sessionDAO.ensureSession({ ...ANN, content: '', msgType: 6, msgSeq: '2', extra });
  expect(await withAnn()).toMatchObject({ content: '已取消', unread_num: 1, msg_type: 6, extra });
});

test('names come from the row, then from the friend or group; a remark from the friend', async () => {
  const remark = 'own remark';
  await sessionDAO.batchInsertOrUpdate([
    aPage({ id: '1', friend_id: '9', nickname: 'Row name', remark }),
    aPage({ id: '2', friend_id: '8', remark }),
    aPage({ id: '3', friend_id: null, group_id: GROUP }),
    aPage({ id: '4', friend_id: null, group_id: '77' }),
  ]);
  await friendDAO.insertOrUpdate({ user_id: ME, friend_id: '9', nickname: 'Ann', avatar: 'a.png' });
  const shown = async (id: string) => {
    const { nickname, remark, avatar, group_id } = (await sessionDAO.getSessionById(id)) ?? {};
    return { nickname, remark, avatar, group_id };
  };
  const plain = { remark: null, avatar: '', group_id: null };
  expect(await shown('1')).toEqual({ ...plain, nickname: 'Row name', avatar: 'a.png' });
  expect(await shown('2')).toEqual({ ...plain, nickname: '8', remark });
  expect(await shown('3')).toEqual({ ...plain, nickname: GROUP, group_id: GROUP });

  await groupDAO.upsertGroup({ id: GROUP, group_name: 'Team' });
  expect(await shown('3')).toMatchObject({ nickname: 'Team' });
  expect(await shown('4')).toMatchObject({ nickname: '77' });
});

test('a page takes over a conversation begun here; what only this device or a command sets stays', async () => {
  await sessionDAO.updateLastMessageByConversation({ ...ANN, ...hello, time: 1714500000000 });
  await sessionDAO.updateDraft((await withAnn())?.id ?? '', 'dear Ann');
  await sessionDAO.batchInsertOrUpdate([
    aPage({ is_top: 1, mute: 1, sorts: 7 }),
    aPage({ id: '2', friend_id: '8' }),
  ]);
  expect(await withAnn()).toMatchObject({
    id: '9000000000000000001',
    is_top: 1,
    unread_num: 0,
    sorts: 7,
  });
  expect(await sessionDAO.getSessionsByUserId(ME)).toHaveLength(2);

  await sessionDAO.batchInsertOrUpdate([
    aPage({ is_top: 0, mute: 0, content: 'older page', updated_at: '2024-04-01T10:00:00.000Z' }),
  ]);
  expect(await withAnn()).toMatchObject({
    content: 'from the server',
    updated_at: '2024-05-01T10:00:00.000Z',
    is_top: 1,
    mute: 1,
    sorts: 7,
    draft: 'dear Ann',
  });
});

test('the list has pinned conversations first, then the latest, and nothing of other users', async () => {
  const day = (number: number) => `2024-05-0${number}T10:00:00.000Z`;
  await sessionDAO.batchInsertOrUpdate([
    aPage({ id: '1', friend_id: '1', updated_at: day(1), is_top: 1 }),
    aPage({ id: '2', friend_id: '2', updated_at: day(2) }),
    aPage({ id: '3', friend_id: '3', updated_at: day(3) }),
    aPage({ id: '4', friend_id: '4', updated_at: day(4), status: 0 }),
    aPage({ id: '5', friend_id: '5', user_id: '11' }),
  ]);
  expect((await sessionDAO.getSessionsByUserId(ME)).map(({ id }) => id)).toEqual(['1', '3', '2']);
});

test('a conversation that was marked as unread counts until it is opened', async () => {
  await sessionDAO.batchInsertOrUpdate([aPage()]);
  const { id = '' } = (await withAnn()) ?? {};
  await sessionDAO.markUnread(id);
  await sessionDAO.batchInsertOrUpdate([aPage()]);
  expect(await withAnn()).toMatchObject({ unread_num: 1 });
  expect(await sessionDAO.getTotalUnreadCount(ME)).toBe(1);
  await sessionDAO.clearUnreadByConversation(ANN);
  expect(await sessionDAO.getTotalUnreadCount(ME)).toBe(0);
});

test('clearing the unread count is announced, unless it names no conversation', async () => {
  await sessionDAO.updateLastMessageByConversation({ ...TEAM, ...hello });
  const announced = jest.fn();
  const stop = syncEmitter.on('sessionsChanged', announced);
  await sessionDAO.clearUnreadByConversation({ userId: ME });
  expect(announced).not.toHaveBeenCalled();
  await sessionDAO.clearUnreadByConversation(TEAM);
  expect(announced).toHaveBeenCalledTimes(1);
  expect(await sessionDAO.getTotalUnreadCount(ME)).toBe(0);
  stop();
});
