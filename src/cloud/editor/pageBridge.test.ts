import type { UmoDocument } from '../document/umo';
import { PageBridge } from './pageBridge';
import type { ToPage } from './pageMessages';

jest.mock('../../core/log');

const saying = (text: string): UmoDocument => ({ type: 'doc', text });

function connect() {
  const sent: ToPage[] = [];
  const onChange = jest.fn();
  const bridge = new PageBridge(
    text => sent.push(JSON.parse(text)),
    () => ({ onChange, onShown() {}, onRefused() {}, onLink() {} }),
  );
  const say = (type: string, payload?: object) => bridge.receive(JSON.stringify({ type, payload }));
  bridge.show(saying('first'));
  say('editor-ready');
  say('stateUpdate', {});
  sent.length = 0;
  const answer = (text: string) => say('send-json-back', { messageId: 1, content: saying(text) });
  return { bridge, sent, onChange, say, answer };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('typing without a pause is fetched in time, not at every key, and not sent back', () => {
  const { bridge, sent, onChange, say, answer } = connect();
  for (let key = 0; key < 25; key += 1) {
    say('content-update');
    jest.advanceTimersByTime(100);
  }
  answer('typed');
  bridge.show(onChange.mock.calls[0][0]);
  expect(sent).toEqual([{ type: 'get-json', payload: 1 }]);
});

test('an answer about a document that has been replaced meanwhile is dropped', async () => {
  const { bridge, onChange, answer } = connect();
  const asked = bridge.getContent();
  bridge.show(saying('rewritten'));
  answer('typed');
  expect(await asked).toBeUndefined();
  expect(onChange).not.toHaveBeenCalled();
});

test('a page that is silent fails the question, and one that starts anew gets the document', async () => {
  const { bridge, sent, say } = connect();
  const asked = bridge.getContent();
  jest.advanceTimersByTime(5_000);
  await expect(asked).rejects.toThrow();
  say('editor-ready');
  expect(sent.at(-1)).toEqual({ type: 'set-content', payload: saying('first') });
});
