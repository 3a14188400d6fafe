import { render } from '@testing-library/react-native';
import { WebView as NativeWebView } from 'react-native-webview';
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
