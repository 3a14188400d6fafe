import { render } from '@testing-library/react-native';
import { WebView as NativeWebView } from 'react-native-webview';
import type {
  WebViewNavigationEvent,
  WebViewProgressEvent,
} from 'react-native-webview/lib/WebViewTypes';
import { openUrl } from '../sharing/openUrl';
import { WebView } from './webView';

jest.mock('react-native-webview', () => ({ WebView: jest.fn(() => null) }));
jest.mock('../sharing/openUrl', () => ({ openUrl: jest.fn(async () => {}) }));

const nothing = () => {};

test('a number to call goes to the system without asking first whether an app takes it', async () => {
  await render(
    <WebView url="https://a.example" onLoad={nothing} onError={nothing} onNavigate={nothing} />,
  );
  const ask = jest.mocked(NativeWebView).mock.lastCall?.[0].onShouldStartLoadWithRequest;
  const addresses = ['https://b.example', 'about:srcdoc', 'tel:10086'];
  const answers = addresses.map(url => ask?.({ url } as Parameters<typeof ask>[0]));
  expect(answers).toEqual([true, true, false]);
  expect(jest.mocked(openUrl).mock.calls).toEqual([['tel:10086']]);
});

test.each([
  ['a page', 0],
  ['a file, of which an iPhone says nothing,', 1],
])('a link to %s fails %i times', async (kind, failures) => {
  jest.useFakeTimers();
  const onError = jest.fn();
  await render(
    <WebView url="https://a.example/a" onLoad={nothing} onError={onError} onNavigate={nothing} />,
  );
  const view = jest.mocked(NativeWebView).mock.lastCall?.[0];
  view?.onLoadProgress?.({ nativeEvent: { progress: 1 } } as WebViewProgressEvent);
  if (kind === 'a page') view?.onLoad?.({} as WebViewNavigationEvent);
  jest.runAllTimers();
  expect(onError).toHaveBeenCalledTimes(failures);
});
