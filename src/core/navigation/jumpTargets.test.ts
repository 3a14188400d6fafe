import { openJumpTarget, parseJumpTarget, parseTopicNavigateMessage } from './jumpTargets';
import { setNavigationRef } from './navigation';

const route = (path: string, query = {}) => ({ type: 'route', path, query });

test.each([
  [' https://a.example/b?c=1\u3000', { type: 'url', url: 'https://a.example/b?c=1' }],
  ['HTTP://a.example', { type: 'url', url: 'HTTP://a.example' }],
  ['{"path":"TaskList"}', route('TaskList')],
  ['{"path":" TaskDetail ","query":{"taskId":"42"}}', route('TaskDetail', { taskId: '42' })],
  // An id keeps all its digits.
  [
    '{"path":"UserProfile","query":{"userId":1234567890123456789}}',
    route('UserProfile', { userId: '1234567890123456789' }),
  ],
  ...['', undefined, 'https://', 'https://a b', 'a.example', 'javascript:alert(1)'].map(no),
  ...['{"path":"WebView"}', '{"path":"taskList"}', '{"path":7}', '{"path":', '[]'].map(no),
  ...['{"path":"TaskList","query":null}', '{"path":"TaskList","query":[]}'].map(no),
])('%j leads to %j', (text, target) => {
  expect(parseJumpTarget(text)).toEqual(target);
});

function no(text: string | undefined): [string | undefined, null] {
  return [text, null];
}

test('a page opens a screen only by a message that is meant so', () => {
  const message = { source: 'vey-topic', type: 'navigate', payload: { path: 'Settings', x: 1 } };
  const parse = (change: object) =>
    parseTopicNavigateMessage(JSON.stringify({ ...message, ...change }));

  expect(parse({})).toEqual(route('Settings'));
  expect(parse({ source: undefined })).toBeNull();
  expect(parse({ type: 'NAVIGATE' })).toBeNull();
  expect(parse({ payload: 'Settings' })).toBeNull();
  expect(parseTopicNavigateMessage('hello')).toBeNull();
});

test.each([
  [
    'ChatRoom',
    { sessionId: '7', isGroup: true },
    { locationData: {}, incomingShareTaskId: '1', name: '财务部' },
  ],
  ['ChatRoom', { sessionId: '7', name: '客服' }, {}],
  ['Scan', {}, { initialContent: 'a code' }],
])('a page can open %s, but not make it act', (path, harmless, acting) => {
  const payload = { path, query: { ...harmless, ...acting } };
  const message = JSON.stringify({ source: 'vey-topic', type: 'navigate', payload });
  expect(parseTopicNavigateMessage(message)).toEqual(route(path, harmless));
});

test('a target opens with its parameters, a web page with its title', () => {
  const navigate = jest.fn();
  setNavigationRef({
    isReady: () => true,
    getCurrentRoute: () => undefined,
    getRootState: () => undefined,
    navigate,
  });
  for (const text of [
    '{"path":"TaskList","query":{}}',
    '{"path":"TaskEdit","query":{"taskId":1}}',
  ]) {
    openJumpTarget(parseJumpTarget(text));
  }
  openJumpTarget(parseJumpTarget('https://a.example'), '公告');
  openJumpTarget(null);
  expect(navigate.mock.calls).toEqual([
    ['TaskList', undefined],
    ['TaskEdit', { taskId: 1 }],
    ['WebView', { url: 'https://a.example', title: '公告' }],
  ]);
});
