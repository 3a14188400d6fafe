import { runInNewContext } from 'node:vm';
import { parseWebViewHistoryMessage, webViewHistoryScript } from './history';

test('a page tells how far it can go back, once for each step', () => {
  const told: (number | null)[] = [];
  const location = { href: 'start' };
  const listeners = new Map<string, () => void>();
  const go = (href: string) => Object.assign(location, { href });
  const page = {
    self: {
      ReactNativeWebView: {
        postMessage: (text: string) => told.push(parseWebViewHistoryMessage(text)),
      },
    },
    location,
    history: { pushState: go, replaceState: go },
    addEventListener: (name: string, listener: () => void) => listeners.set(name, listener),
  };
  const arrive = (event: string, href: string) => {
    go(href);
    listeners.get(event)?.();
  };

  runInNewContext(webViewHistoryScript + webViewHistoryScript, page);
  for (const href of ['one', 'one', 'two']) page.history.pushState(href);
  page.history.replaceState('second');
  arrive('popstate', 'start');
  arrive('popstate', 'second');
  arrive('popstate', 'one');
  arrive('hashchange', 'one#a');
  arrive('hashchange', 'second');
  expect(told).toEqual([0, 1, 2, 0, 2, 1, 2, 3]);
});

test.each([
  '{"source":"vey-webview-history","depth":1.5}',
  '{"source":"vey-webview-history","depth":-1}',
  '{"source":"vey-webview-history","depth":"1"}',
  '{"source":"vey-topic","depth":1}',
  'null',
])('%s is left to the screen', text => expect(parseWebViewHistoryMessage(text)).toBeNull());
