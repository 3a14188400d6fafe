import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { http } from '../../auth/http/http';
import { queryClient } from '../../core/query/queryClient';
import { useCloudDocumentStore } from '../store';
import { CloudMoveScreen } from './CloudMoveScreen';

jest.mock('@react-navigation/native', () => ({
  useNavigation: () => ({ goBack() {} }),
  useFocusEffect() {},
}));

test('what lies in a folder that a colleague shares can be moved within it', async () => {
  useCloudDocumentStore.getState().selectTenant('1001');
  jest.spyOn(http, 'get').mockResolvedValue([{ id: 1, name: '我的空间', spaceType: 'PERSONAL' }]);
  const inner = { id: 5, spaceId: 2, parentId: 4, nodeType: 1, name: '会议' };
  const post = jest.spyOn(http, 'post').mockResolvedValue({ data: [inner], total: 1 });
  await render(
    <QueryClientProvider client={queryClient}>
      <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
        <CloudMoveScreen nodeId="9" spaceId="2" />
      </SafeAreaInsetsContext>
    </QueryClientProvider>,
  );
  await userEvent.press(await screen.findByText('所在空间（当前）'));
  await userEvent.press(await screen.findByText('会议'));
  expect(screen.queryByText('根目录')).toBeNull();
  await userEvent.press(screen.getByRole('button', { name: '移动到此处' }));
  await waitFor(() =>
    expect(post).toHaveBeenCalledWith(
      '/cloud-doc/nodes/9/move',
      { targetParentId: '5' },
      expect.anything(),
    ),
  );
  queryClient.clear();
});
