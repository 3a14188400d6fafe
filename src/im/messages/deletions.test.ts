import { useAuthStore } from '../../auth/authStore';
import { messageDAO, sessionDAO, sqliteService, syncDAO } from '../../storage';
import { hideDeletedPreviews } from './deletions';

beforeAll(() => sqliteService.init());
afterAll(() => sqliteService.deleteDatabase());

test('a deleted message leaves the list also where the time of its conversation can’t be read, and lifts it nowhere', async () => {
  jest.spyOn(console, 'debug').mockImplementation();
  useAuthStore.setState({ user: { id: '1' } });
  await syncDAO.ensureCursorOwner('1');
  await messageDAO.insert({
    ...{ msg_from: '2', msg_to: '1', combine_id: '1-2' },
    ...{ msg_seq: '7', msg_type: 0, finger_print: 'deleted', msg_content: 'secret' },
  });
  const updated_at = '0000-00-00 00:00:00';
  const conversation = { id: '3', user_id: '1', friend_id: '2', content: 'secret', msg_seq: '7' };
  await sessionDAO.insertOrUpdate({ ...conversation, updated_at });
  await messageDAO.deleteLocally(['deleted']);
  await hideDeletedPreviews();
  const shown = { content: '', updated_at: new Date(0).toISOString() };
  expect(await sessionDAO.getSessionById('3')).toMatchObject(shown);
});
