import { act, render, screen, userEvent } from '@testing-library/react-native';
import { useEffect } from 'react';
import { getCurrentConfig } from '../../core/config';
import type { WebViewProps } from '../../platform/pages/webView.types';
import { openUrl } from '../../platform/sharing/openUrl';
import { environment } from '../../platform/system/environment';
import { WebViewScreen } from './WebViewScreen';

jest.mock('@react-navigation/native', () => ({
  useNavigation: () => ({ setOptions() {} }),
  useFocusEffect() {},
}));
jest.mock('../../platform/sharing/openUrl', () => ({ openUrl: jest.fn(async () => {}) }));
jest.mock('../../platform/pages/webView', () => ({ WebView: MockPage }));

let mockPage: WebViewProps;
function MockPage(props: WebViewProps) {
  const { onError } = props;
  mockPage = props;
  useEffect(onError, [onError]);
  return null;
}

test('a page that a release may not load says so, and opens in the browser', async () => {
  const page = 'http://shop.example/tea';
  expect(environment.baseURL).toMatch(/^https:/);
  const { rerender } = await render(<WebViewScreen url={page} />);
  await userEvent.press(screen.getByRole('button', { name: '在浏览器中打开' }));
  expect(openUrl).toHaveBeenCalledWith(page);

  await rerender(<WebViewScreen key="other" url="https://shop.example/tea" />);
  expect(screen.getByRole('button', { name: '重试' })).toBeOnTheScreen();
});

test('a page may ask for the position while it is one of the company', async () => {
  await render(<WebViewScreen url={`${getCurrentConfig().approvalUrl}/form`} />);
  expect(mockPage.mayLocate).toBe(true);
  await act(() => mockPage.onNavigate({ url: 'https://shop.example', canGoBack: true }));
  expect(mockPage.mayLocate).toBe(false);
});
