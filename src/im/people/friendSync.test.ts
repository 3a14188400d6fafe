import { useAuthStore } from '../../auth/authStore';
import { customerDAO, sqliteService } from '../../storage';
import { friendApi } from './friendApi';
import { useFriendStore } from './friendStore';
import { preloadFriends, refreshFriends } from './friendSync';

const getFriendPage = jest.spyOn(friendApi, 'getFriendPage');
const item = (friendId: string) => ({
  id: friendId,
  friendId,
  username: '',
  nickname: `friend ${friendId}`,
  avatar: '',
  phone: '',
  signature: '',
  remark: '',
  createdAt: '',
  status: 1,
  starMark: 0,
  customerStatus: 0,
  tenantId: undefined,
  roleId: undefined,
});
const items = (count: number, from = 0) =>
  Array.from({ length: count }, (_, at) => item(String(from + at)));
const signIn = (id: string) => useAuthStore.setState({ user: { id } });
const shown = () => useFriendStore.getState().friends.map(({ userId }) => userId);

beforeEach(async () => {
  jest.spyOn(console, 'debug').mockImplementation();
  await sqliteService.init();
  signIn('me');
});
afterEach(async () => {
  await sqliteService.deleteDatabase();
  useFriendStore.getState().clear();
  getFriendPage.mockReset();
});

test.each([
  ['until a short one', 500, 0],
  ['until there are all, however short they are', 100, 103],
])('pages are fetched %s, once for all who ask', async (_, first, total) => {
  getFriendPage
    .mockResolvedValueOnce({ data: items(first), total })
    .mockResolvedValueOnce({ data: items(3, first), total });
  await Promise.all([refreshFriends(), refreshFriends()]);
  expect(getFriendPage).toHaveBeenCalledTimes(2);
  expect(shown()).toHaveLength(first + 3);
  expect(useFriendStore.getState().needsRefresh).toBe(false);
});

test('friends of whom the server says the same are neither drawn nor written anew', async () => {
  const written = () => sqliteService.executeSql('SELECT total_changes()');
  getFriendPage.mockImplementation(async () => ({ data: items(3), total: 3 }));
  await refreshFriends();
  // As after a start.
  await useFriendStore.persist.rehydrate();
  const before = await written();
  const changed = jest.fn();
  const stop = useFriendStore.subscribe(changed);
  await refreshFriends();
  const [friend] = useFriendStore.getState().friends;
  useFriendStore.getState().updateFriend(friend?.userId ?? '', { nickname: friend?.nickname });
  stop();
  expect(changed).not.toHaveBeenCalled();
  expect(await written()).toEqual(before);
});

test('what was changed while the list was on its way holds', async () => {
  const answer = (status: number) => ({ data: [{ ...item('ann'), status }], total: 1 });
  getFriendPage.mockResolvedValueOnce(answer(1));
  await refreshFriends();
  getFriendPage
    .mockImplementationOnce(async () => {
      // The server has taken it after it had read the list.
      useFriendStore.getState().updateFriend('ann', { status: 'blocked' });
      return answer(1);
    })
    .mockResolvedValueOnce(answer(0));
  await refreshFriends();
  expect(useFriendStore.getState().friends).toMatchObject([{ userId: 'ann', status: 'blocked' }]);
});

test('who is renamed while the list is on its way has the new name', async () => {
  const answer = (nickname: string) => ({ data: [{ ...item('ann'), nickname }], total: 1 });
  getFriendPage
    .mockImplementationOnce(async () => {
      useFriendStore.getState().setNeedsRefresh(true);
      return answer('黛玉');
    })
    .mockResolvedValueOnce(answer('林黛玉'));
  await refreshFriends();
  expect(useFriendStore.getState().friends).toMatchObject([{ nickname: '林黛玉' }]);
});

test('friends never reach the next person who signs in', async () => {
  getFriendPage
    .mockImplementationOnce(async () => {
      signIn('next');
      return { data: items(1, 7), total: 1 };
    })
    .mockResolvedValueOnce({ data: items(1, 8), total: 1 });
  expect(await refreshFriends()).toBe(false);
  expect(shown()).toEqual([]);
  await refreshFriends();
  expect(shown()).toEqual(['8']);
});

test('who is no friend any more goes, unless the list may have gaps', async () => {
  const customer = { ...item('customer'), customerStatus: 2 };
  // The list of friends never names this one.
  await customerDAO.upsertCustomers('me', [{ friend_id: 'elsewhere', customer_status: 2 }]);
  getFriendPage
    .mockResolvedValueOnce({ data: [...items(3), customer], total: 4 })
    .mockResolvedValueOnce({ data: items(1), total: 2 })
    .mockResolvedValueOnce({ data: [], total: 2 })
    .mockResolvedValueOnce({ data: items(1), total: 1 })
    .mockResolvedValueOnce({ data: [], total: 0 });
  for (const [friends, customers] of [
    [3, 2],
    [3, 2],
    [1, 1],
    [0, 1],
  ] as const) {
    await refreshFriends();
    expect(shown()).toHaveLength(friends);
    expect(useFriendStore.getState().customers).toHaveLength(customers);
  }
});

test('without the server the stored friends show', async () => {
  getFriendPage.mockResolvedValueOnce({ data: items(1), total: 1 });
  await refreshFriends();
  useFriendStore.getState().clear();
  jest.spyOn(console, 'warn').mockImplementationOnce(() => {});
  getFriendPage.mockRejectedValueOnce(new Error('offline'));
  await refreshFriends();
  expect(shown()).toEqual(['0']);
  expect(useFriendStore.getState().needsRefresh).toBe(true);
});

test.each([
  ['me', 3],
  ['next', 0],
])('the start counts the requests of who asked; signed in by then: %s', async (id, count) => {
  jest.spyOn(friendApi, 'getFriendApplyCount').mockImplementationOnce(async () => {
    signIn(id);
    return 3;
  });
  getFriendPage.mockResolvedValue({ data: items(1), total: 1 });
  preloadFriends();
  await refreshFriends();
  expect(useFriendStore.getState().friendApplyCount).toBe(count);
});
