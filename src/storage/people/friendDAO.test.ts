import { syncEmitter } from '../../core/events';
import { customerDAO, friendDAO, sqliteService } from '..';

const ME = '1234567890123456789';
const announced = jest.fn();

beforeEach(async () => {
  await sqliteService.init();
  announced.mockClear();
  syncEmitter.on('sessionsChanged', announced);
});
afterEach(async () => {
  syncEmitter.clear();
  await sqliteService.deleteDatabase();
});

test('a write replaces a friend, but keeps the marks of a customer unless it brings others', async () => {
  const key = { user_id: ME, friend_id: '2' };
  await friendDAO.insertOrUpdate({
    ...key,
    nickname: 'Ann',
    phone: '1',
    customer_status: 1,
    tenant_id: '9007199254740993',
  });
  await friendDAO.batchInsertOrUpdate([{ ...key, nickname: '', remark: 'Boss' }]);
  expect(await friendDAO.getFriendByFriendId(ME, '2')).toMatchObject({
    nickname: null,
    phone: null,
    remark: 'Boss',
    status: 1,
    customer_status: 1,
    tenant_id: '9007199254740993',
  });

  await customerDAO.upsertCustomers(ME, [{ friend_id: '2', nickname: 'Ann', customer_status: 2 }]);
  expect(await friendDAO.getFriendByFriendId(ME, '2')).toMatchObject({
    nickname: 'Ann',
    remark: 'Boss',
    customer_status: 2,
    tenant_id: null,
  });
  expect(announced).toHaveBeenCalledTimes(2);
});

test('lists hold the living friends or customers of one user, by the name that is shown', async () => {
  const friend = (friend_id: string, rest: object) => ({ user_id: ME, friend_id, ...rest });
  await friendDAO.batchInsertOrUpdate([
    friend('2', { nickname: 'Zoe', remark: 'Ann', customer_status: 1 }),
    friend('3', { nickname: 'Bob 50%', phone: '138' }),
    friend('4', { nickname: 'Cat', deleted: 1 }),
    friend('5', { name: 'Dan', customer_status: 2 }),
    { user_id: '9', friend_id: '2', nickname: 'Eve' },
  ]);
  const idsOf = (rows: { friend_id: string }[]) => rows.map(row => row.friend_id);
  expect(idsOf(await friendDAO.getAllFriends(ME))).toEqual(['2', '3']);
  expect(idsOf(await customerDAO.getCustomers(ME))).toEqual(['2', '5']);
  for (const [keyword, found] of [
    ['zo', ['2']],
    ['ANN', ['2']],
    ['138', ['3']],
    ['%', ['3']],
    ['Dan', []],
  ] as const) {
    expect(idsOf(await friendDAO.getFriendsByKeyword(ME, keyword))).toEqual(found);
  }
});

describe('the conversation with a friend', () => {
  const conversation = async () =>
    sqliteService.getDatabase().first('SELECT remark, nickname, avatar FROM session WHERE id = 1');
  const begin = (remark: string | null, nickname: string) =>
    sqliteService
      .getDatabase()
      .run(
        `INSERT INTO session (id, user_id, friend_id, remark, nickname) VALUES (1, ?, '2', ?, ?)`,
        [ME, remark, nickname],
      );
  const friend = { user_id: ME, friend_id: '2', name: ' Ann ', avatar: 'a.png' };

  test('has its blanks filled by a bulk write, and nothing overwritten', async () => {
    await begin(null, ' Old name ');
    await friendDAO.batchInsertOrUpdate([{ ...friend, remark: 'Boss' }]);
    expect(await conversation()).toEqual({ remark: 'Boss', nickname: 'Old name', avatar: 'a.png' });
  });

  test('follows a single friend, whose missing values blank nothing but the remark', async () => {
    await begin('Boss', 'Old name');
    await friendDAO.insertOrUpdateAndRefreshSession(friend);
    expect(await conversation()).toEqual({ remark: null, nickname: 'Ann', avatar: 'a.png' });
    await friendDAO.insertOrUpdateAndRefreshSession({ user_id: ME, friend_id: '2' });
    expect(await conversation()).toEqual({ remark: null, nickname: 'Ann', avatar: 'a.png' });

    await friendDAO.updateRemark(ME, '2', 'Chief ');
    expect(await conversation()).toMatchObject({ remark: 'Chief' });
    await friendDAO.insertOrUpdateAndRefreshSession({ ...friend, name: 'Gone', deleted: 1 });
    expect(await conversation()).toMatchObject({ remark: 'Chief', nickname: 'Ann' });
  });
});
