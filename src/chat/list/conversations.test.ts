import { act, renderHook } from '@testing-library/react-native';
import { useAuthStore } from '../../auth/authStore';
import { clearLocalAuth } from '../../auth/signOut';
import { StorageUtils } from '../../core/device/keyValue';
import { syncEmitter } from '../../core/events';
import { useMessageStore } from '../../im/messages/messageStore';
import { sessionDAO, sqliteService } from '../../storage';
import { refreshConversations, useConversations } from './conversations';

const OWN = '1000000000000000001';
const signIn = (id: string) =>
  useAuthStore.setState({ user: { id, username: id }, isAuthenticated: true });

let time = Date.now();
const write = (friendId: string, content: string) => {
  time += 1000;
  const message = { userId: OWN, friendId, content, msgType: 0, msgSeq: '1', time };
  return sessionDAO.updateLastMessageByConversation(message);
};

beforeEach(async () => {
  jest.spyOn(console, 'debug').mockImplementation();
  signIn(OWN);
  await sqliteService.init();
});
afterEach(() => sqliteService.deleteDatabase());

test('the first list is without what was deleted in the last moment of the app', async () => {
  const peer = { id: '2', isGroup: false };
  const deletion = { userId: OWN, peer, messageIds: ['embarrassing'] };
  await StorageUtils.setObject('unfinished-deletions', [deletion]);
  await write('2', 'embarrassing');
  const { result } = await renderHook(useConversations);
  await act(refreshConversations);
  expect(result.current.rows.map(row => row.content)).toEqual(['']);
});

test('follows the database and renews only the rows that changed', async () => {
  await write('2', 'one');
  await write('3', 'two');
  const { result } = await renderHook(useConversations);
  await act(refreshConversations);
  const before = result.current.rows;
  expect(before.map(row => row.content)).toEqual(['two', 'one']);

  syncEmitter.emit('sessionsChanged');
  await act(refreshConversations);
  expect(result.current.rows).toBe(before);

  await write('2', 'three');
  syncEmitter.emit('sessionsChanged');
  await act(refreshConversations);
  const { rows } = result.current;
  expect(rows.map(row => row.content)).toEqual(['three', 'two']);
  expect(rows[1]).toBe(before[0]);
  expect(useMessageStore.getState().conversations).toMatchObject([
    { id: '2', type: 'single', unreadCount: 2, mute: 0 },
    { id: '3' },
  ]);
});

test('shows nobody the list of the user before', async () => {
  await write('2', 'secret');
  await refreshConversations();
  signIn('4');
  const { result } = await renderHook(useConversations);
  expect(result.current).toEqual({ rows: [], isLoading: true });
  await act(refreshConversations);
  expect(result.current).toEqual({ rows: [], isLoading: true });
  // Only the server knows whether there are none, or none on this phone yet. Friends come before them.
  syncEmitter.emit('sessionsChanged');
  await act(refreshConversations);
  expect(result.current).toEqual({ rows: [], isLoading: true });
  syncEmitter.emit('messagesChanged');
  await act(refreshConversations);
  expect(result.current).toEqual({ rows: [], isLoading: false });
});

test('who signs in again still has their muted conversations', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  await write('2', 'one');
  await refreshConversations();
  await clearLocalAuth();
  signIn(OWN);
  await refreshConversations();
  expect(useMessageStore.getState().conversations).toMatchObject([{ id: '2' }]);
});

test('a muted conversation is known as muted also while it is hidden', async () => {
  await write('2', 'one');
  await refreshConversations();
  const { id = '' } = (await sessionDAO.getSessionByFriendId(OWN, '2')) ?? {};
  await sessionDAO.updateMute(id, 1);
  await sessionDAO.deleteSession(id);
  await refreshConversations();
  expect(useMessageStore.getState().conversations).toMatchObject([{ id: '2', mute: 1 }]);
});
