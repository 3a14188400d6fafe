import { NavigationContainer } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, userEvent } from '@testing-library/react-native';
import { act } from 'react';
import { useYouthModeStore } from '../../core/device/youthMode';
import { setNavigationRef } from '../../core/navigation/navigation';
import { queryClient } from '../../core/query/queryClient';
import { bannerQuery, homeApi, navigationQuery } from '../../im/homeApi';
import { WorkbenchScreen } from './WorkbenchScreen';

test('the server’s entries follow the tiles, and youth mode hides the group square', async () => {
  const navigate = jest.fn();
  setNavigationRef({
    isReady: () => true,
    getCurrentRoute: () => undefined,
    getRootState: () => ({ routeNames: ['TaskList'] }),
    navigate,
  });
  const guide = { id: '1', title: '使用指南', image: '', url: 'https://a.example' };
  queryClient.setQueryData(bannerQuery(0).queryKey, []);
  queryClient.setQueryData(navigationQuery(0).queryKey, [guide]);
  jest.spyOn(homeApi, 'getNavigation').mockResolvedValue([guide]);
  const user = userEvent.setup();
  await render(
    <NavigationContainer>
      <QueryClientProvider client={queryClient}>
        <WorkbenchScreen />
      </QueryClientProvider>
    </NavigationContainer>,
  );
  const names = () => screen.getAllByRole('button').map(button => button.props.accessibilityLabel);

  expect(names().slice(-3)).toEqual(['奇遇', '群组广场', '使用指南']);
  await act(async () => useYouthModeStore.getState().enable('1234'));
  expect(names().slice(-2)).toEqual(['奇遇', '使用指南']);

  await user.press(screen.getByRole('button', { name: '任务' }));
  expect(navigate).toHaveBeenCalledWith('TaskList', undefined);
  queryClient.clear();
});
