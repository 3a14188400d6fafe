/** Against the service. */
import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { createFavorites } from '../../server/favorites/favorites';
import { startPhone } from '../../test/phone';
import { queryClient } from '../core/query/queryClient';
import { favoriteApi } from '../im/favorites/favoriteApi';
import { useFavoriteStore } from '../im/favorites/favoriteStore';
import { FavoriteList } from './FavoriteList';
import { createNote, deleteFavoriteItem, favoriteSearchQuery } from './favoriteQueries';

jest.mock('@react-navigation/native', () => ({ useFocusEffect() {} }));
jest.mock('../platform/system/activity', () => require('../../test/doubles/activity'));
jest.mock('../platform/network/reachability', () => ({ reachability: { subscribe: () => {} } }));

let phone: Awaited<ReturnType<typeof startPhone>>;
beforeAll(async () => {
  phone = await startPhone({ seed: 'people' });
});
afterEach(() => queryClient.clear());
afterAll(() => phone.stop());

const keep = (id: string, content: string) =>
  useFavoriteStore
    .getState()
    .addFavoriteFromMessage({ id, type: 'text', content, combineId: '', sessionType: 0 });

const LONG_ID = '550e8400-e29b-41d4-a716-446655440009';

test('long ids that differ at their end are two favourites, and a deleted one can be kept again', async () => {
  const [first, second] = [
    '550e8400-e29b-41d4-a716-446655440000',
    '550e8400-e29b-41d4-a716-446655440001',
  ];
  expect([await keep(first, '甲 周报'), await keep(second, '乙 周报')]).toEqual([true, true]);
  // As another phone of the account, which has no marks.
  useFavoriteStore.getState().reset();
  expect([await keep(first, '甲 周报'), await keep(second, '乙 周报')]).toEqual([false, false]);

  const search = favoriteSearchQuery('周报');
  const [newest, older] = await queryClient.fetchQuery(search);
  if (newest) await deleteFavoriteItem(newest);
  expect(queryClient.getQueryData(search.queryKey)).toEqual([older]);
  expect([await keep(first, '甲 周报'), await keep(second, '乙 周报')]).toEqual([false, true]);
  // As an older version of the app has sent it.
  if (older) await deleteFavoriteItem({ ...older, sourceId: String(Number(older.sourceId)) });
  expect(await keep(first, '甲 周报')).toBe(true);
});

test("nobody reads, changes or deletes another's", async () => {
  const note = { title: '别人的笔记', content: '', tags: [] };
  const kept = createFavorites(phone.service.context);
  const { id } = kept.writeNote(phone.friend, note);
  const attempts = await Promise.allSettled([
    favoriteApi.getNoteDetail(id),
    favoriteApi.updateNote(id, note),
    favoriteApi.deleteNote(id),
    favoriteApi.updateFavorite(id, { remark: '我的' }),
    favoriteApi.deleteFavorite(id),
    favoriteApi.batchDeleteFavorite([id]),
  ]);
  expect(attempts.filter(({ status }) => status === 'fulfilled')).toEqual([]);
  expect(await favoriteApi.searchFavorites({ keyword: '别人' })).toEqual([]);
});

test('a tab loads on until it finds its favourites, and marks of deleted ones go', async () => {
  await favoriteApi.createNote({ title: '很早的笔记', content: '', tags: [] });
  for (let id = 1; id <= 45; id += 1) await keep(String(id), `第 ${id} 条`);
  await keep(LONG_ID, '很长');
  const [deletedElsewhere] = await favoriteApi.searchFavorites({ keyword: '第 45 条' });
  await favoriteApi.deleteFavorite(deletedElsewhere?.favoriteId ?? '');
  const { getFavoriteList } = favoriteApi;
  const tellSources = (tell: (sourceId: string) => string) =>
    jest.spyOn(favoriteApi, 'getFavoriteList').mockImplementation(async page => {
      // A server may give shorter pages than it is asked for.
      const { data, total } = await getFavoriteList({ ...page, pageSize: 10 });
      return { data: data.map(one => ({ ...one, sourceId: tell(one.sourceId) })), total };
    });
  // As older versions of the app have sent it.
  tellSources(sourceId => String(Number(sourceId)));

  await render(
    <QueryClientProvider client={queryClient}>
      <FavoriteList onPress={() => {}} />
    </QueryClientProvider>,
  );
  await screen.findByText('第 44 条');
  await userEvent.press(screen.getByRole('tab', { name: '笔记' }));
  expect(screen.queryByText('暂无收藏')).toBeNull();
  expect(await screen.findByText('很早的笔记')).toBeOnTheScreen();
  const { isFavorited } = useFavoriteStore.getState();
  await waitFor(() => expect([isFavorited('44'), isFavorited('45')]).toEqual([true, false]));
  expect(isFavorited(LONG_ID)).toBe(true);

  // Another server doesn't say which message a favourite was.
  tellSources(() => '');
  await createNote({ title: '新的笔记', content: '', tags: [] });
  await screen.findByText('新的笔记');
  expect(isFavorited('44')).toBe(true);
  const [kept] = await queryClient.fetchQuery(favoriteSearchQuery('第 44 条'));
  if (kept) await deleteFavoriteItem({ ...kept, sourceId: '' });
  expect(await keep('44', '第 44 条')).toBe(true);
});

test('what another phone has added to a note is seen before it is replaced', async () => {
  // Once the service runs: it opens the connection.
  const { FavoriteDetail } = await import('./FavoriteDetail');
  await favoriteApi.createNote({ title: '购物单', content: '牛奶', tags: [] });
  const [item] = await queryClient.fetchQuery(favoriteSearchQuery('购物单'));
  if (!item) throw new Error('not kept');
  const { favoriteId } = item;
  await render(<FavoriteDetail detail={{ kind: 'note', item }} onClose={() => {}} />);
  await screen.findByRole('button', { name: '编辑笔记' });
  await favoriteApi.updateNote(favoriteId, { title: '购物单', content: '牛奶、鸡蛋', tags: [] });

  // The double of a dialog hides what stands in another.
  const inside = { includeHiddenElements: true };
  const press = (name: string) => userEvent.press(screen.getByRole('button', { name, ...inside }));
  await press('编辑笔记');
  await userEvent.type(screen.getByLabelText('内容', inside), '、苹果');
  await press('保存');
  await screen.findByText(/内容：牛奶、鸡蛋/, inside);
  expect(await favoriteApi.getNoteDetail(favoriteId)).toMatchObject({ content: '牛奶、鸡蛋' });
  await press('保存');
  await waitFor(async () =>
    expect(await favoriteApi.getNoteDetail(favoriteId)).toMatchObject({ content: '牛奶、苹果' }),
  );
});
