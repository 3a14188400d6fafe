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
    () => ({ onChange, onShown() {}, onRefused() {}, onLimit() {}, onLink() {} }),
  );
  const say = (type: string, payload?: object) => bridge.receive(JSON.stringify({ type, payload }));
  bridge.show(saying('first'));
  say('editor-ready');
  say('content-shown');
  say('stateUpdate', {});
  sent.length = 0;
  const answer = (text: string) => say('send-json-back', { messageId: 1, content: saying(text) });
  return { bridge, sent, onChange, say, answer };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('typing without a pause is told in time, not at every key, and not sent back', () => {
  const { bridge, sent, onChange, say } = connect();
  say('content-update', { from: 0, blocks: ['a', 'b', 'c'] });
  for (let key = 0; key < 25; key += 1) {
    say('content-update', { from: 1, to: 2, blocks: [`b${key}`] });
    jest.advanceTimersByTime(100);
  }
  bridge.deliver();
  bridge.show(onChange.mock.lastCall?.[0]);
  expect(onChange.mock.calls.map(([told]) => told)).toEqual([
    { ...saying('first'), content: ['a', 'b19', 'c'] },
    { ...saying('first'), content: ['a', 'b24', 'c'] },
  ]);
  expect(sent).toEqual([]);
});

test('a change to a document that is being replaced does not reach the next', () => {
  const { bridge, onChange, say } = connect();
  bridge.show(saying('rewritten'));
  say('content-update', { from: 0, blocks: ['typed before'] });
  say('content-shown');
  say('content-update', { from: 0, blocks: ['typed after'] });
  bridge.deliver();
  expect(onChange.mock.calls).toEqual([[{ ...saying('rewritten'), content: ['typed after'] }]]);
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
