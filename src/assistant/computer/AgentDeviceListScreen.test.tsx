import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { CloudApiError } from '../../auth/http/http';
import { HttpError, NoReplyError } from '../../auth/http/restClient';
import { queryClient } from '../../core/query/queryClient';
import { agentRemoteApi } from '../../personas/agentRemoteApi';
import { AgentDeviceListScreen } from './AgentDeviceListScreen';

const mockNavigation = { dispatch: jest.fn() };
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useNavigation: () => mockNavigation,
}));
jest.mock('../../core/log');

const listDevices = jest.spyOn(agentRemoteApi, 'listDevices');
const open = () =>
  render(
    <QueryClientProvider client={queryClient}>
      <AgentDeviceListScreen />
    </QueryClientProvider>,
  );

afterEach(() => queryClient.clear());

test.each([
  ['电脑上的澄语未在线', async () => []],
  ['当前服务尚未开通', () => Promise.reject(new HttpError(501, ''))],
  ['当前服务尚未开通', () => Promise.reject(new CloudApiError('000404', '接口不存在', 404))],
  ['加载失败，请检查网络', () => Promise.reject(new HttpError(500, ''))],
])('without a computer it says: %s', async (words, reply) => {
  listDevices.mockImplementation(reply);
  await open();
  expect(await screen.findByText(words)).toBeOnTheScreen();
});

test('the only computer opens by itself, also at the second try', async () => {
  const ticket = { url: 'https://pc.example/?ticket=1', sessionExpiresAt: 60 };
  listDevices.mockResolvedValue([{ deviceId: 'pc', name: '', platform: '', kestoReady: false }]);
  jest
    .spyOn(agentRemoteApi, 'requestTicket')
    .mockRejectedValueOnce(new NoReplyError('timeout'))
    .mockResolvedValue(ticket);
  await open();
  await userEvent.press(await screen.findByRole('button', { name: '重试' }));
  await waitFor(() => expect(mockNavigation.dispatch).toHaveBeenCalledTimes(1));
  expect(mockNavigation.dispatch.mock.lastCall).toMatchObject([
    { type: 'REPLACE', payload: { name: 'AgentRemote', params: { deviceId: 'pc', ...ticket } } },
  ]);
});
