import { QueryClientProvider } from '@tanstack/react-query';
import { act, render, screen, userEvent } from '@testing-library/react-native';
import { useAuthStore } from '../auth/authStore';
import { queryClient } from '../core/query/queryClient';
import { useGroupStore } from '../im/groups/groupStore';
import { GroupAnnouncementScreen } from './GroupAnnouncementScreen';

jest.mock('@react-navigation/native', () => ({ useNavigation: jest.fn() }));
jest.mock('../im/groups/groupSync', () => ({ openGroup: async () => {} }));

test('whoever writes an announcement sees what another administrator publishes meanwhile', async () => {
  useAuthStore.setState({ user: { id: '1' } });
  const group = { id: '7', groupName: '一班', owner: '1', announcement: '周五开会' };
  useGroupStore.getState().setGroups([group]);
  await render(
    <QueryClientProvider client={queryClient}>
      <GroupAnnouncementScreen groupId="7" />
    </QueryClientProvider>,
  );
  await userEvent.type(screen.getByLabelText('群公告'), '，带上名单');
  await act(async () =>
    useGroupStore.getState().setGroups([{ ...group, announcement: '周五停课' }]),
  );
  expect(screen.getByText(/周五停课/)).toBeOnTheScreen();
});
