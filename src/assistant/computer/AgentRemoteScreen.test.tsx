import { act, render } from '@testing-library/react-native';
import { useEffect } from 'react';
import { agentRemoteApi } from '../../personas/agentRemoteApi';
import type { WebViewProps } from '../../platform/pages/webView.types';
import { AgentRemoteScreen } from './AgentRemoteScreen';

jest.mock('@react-navigation/native', () => ({
  useNavigation: () => ({ setOptions() {} }),
  useFocusEffect() {},
}));
jest.mock('../../platform/pages/webView', () => ({ WebView: MockPage }));

const mockOpen = new Map<string, WebViewProps>();
function MockPage(props: WebViewProps) {
  const { url } = props;
  useEffect(() => {
    mockOpen.set(url, props);
  });
  useEffect(() => () => void mockOpen.delete(url), [url]);
  return null;
}

afterEach(() => jest.useRealTimers());

test('the session is renewed in time, and the page stays as it is', async () => {
  jest.useFakeTimers();
  const [first, next] = ['https://pc.example/?ticket=1', 'https://pc.example/?ticket=2'];
  jest
    .spyOn(agentRemoteApi, 'requestTicket')
    .mockResolvedValue({ url: next, sessionExpiresAt: 3600 });
  await render(<AgentRemoteScreen deviceId="pc" url={first} sessionExpiresAt={3600} />);
  await act(() => mockOpen.get(first)?.onLoad());

  await act(() => jest.advanceTimersByTimeAsync(59 * 60_000));
  expect([...mockOpen.keys()]).toEqual([first, next]);
  await act(() => mockOpen.get(next)?.onLoad());
  expect([...mockOpen.keys()]).toEqual([first]);
});
