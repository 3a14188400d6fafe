import { keepPreviousData, QueryClientProvider, useQuery } from '@tanstack/react-query';
import { act, render, screen } from '@testing-library/react-native';
import { queryClient } from '../../core/query/queryClient';
import { AppText } from '../text/AppText';
import { QueryList } from './QueryList';

jest.mock('@react-navigation/native', () => ({ useFocusEffect() {} }));

const answers = new Map<string, (names: string[]) => void>();

function Found({ keyword }: { keyword: string }) {
  const query = useQuery({
    queryKey: ['names', keyword],
    queryFn: () => new Promise<string[]>(resolve => answers.set(keyword, resolve)),
    placeholderData: keepPreviousData,
  });
  return (
    <QueryList
      query={query}
      keyOf={name => name}
      renderItem={name => <AppText>{name}</AppText>}
      empty={<AppText>nobody</AppText>}
    />
  );
}

test('that there is nobody is said of the present question only', async () => {
  const list = (keyword: string) => (
    <QueryClientProvider client={queryClient}>
      <Found keyword={keyword} />
    </QueryClientProvider>
  );
  const { rerender } = await render(list('zh'));
  await act(() => answers.get('zh')?.([]));
  await screen.findByText('nobody');
  await rerender(list(''));
  expect(screen.queryByText('nobody')).toBeNull();
  await act(() => answers.get('')?.(['李娜']));
  await screen.findByText('李娜');
  queryClient.clear();
});
