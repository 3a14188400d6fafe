import { QueryClientProvider, useInfiniteQuery } from '@tanstack/react-query';
import { fireEvent, render, screen } from '@testing-library/react-native';
import { http } from '../../auth/http/http';
import { queryClient } from '../../core/query/queryClient';
import { PostList } from './PostList';
import { feedQuery, reloadCircle } from './queries';

jest.mock('@react-navigation/native', () => ({ useFocusEffect() {}, useIsFocused: () => true }));

const Feed = () => <PostList query={useInfiniteQuery(feedQuery)} emptyText="" />;

test('others’ new posts push away nothing that is being read, and show at the top', async () => {
  jest.useFakeTimers();
  let data = [{ id: '1', content: '旧', mine: false }];
  jest.spyOn(http, 'get').mockImplementation(async () => ({ data }));
  await render(
    <QueryClientProvider client={queryClient}>
      <Feed />
    </QueryClientProvider>,
  );
  const [list = screen.container] = screen.container.queryAll(
    ({ type }) => type === 'RCTScrollView',
  );
  const size = { width: 390, height: 900 };
  const scrollTo = (y: number) =>
    fireEvent.scroll(list, {
      nativeEvent: { contentOffset: { y }, contentSize: size, layoutMeasurement: size },
    });

  await screen.findByText('旧');
  await scrollTo(200);
  data = [
    { id: '3', content: '新', mine: false },
    { id: '2', content: '自己的', mine: true },
    ...data,
  ];
  reloadCircle();
  await screen.findByText('自己的');
  expect(screen.queryByText('新')).toBeNull();
  await scrollTo(0);
  await screen.findByText('新');
  queryClient.clear();
});
