import { createChannel } from './channel';
import { isDetectableMime, parseRemoteNsfwSetting } from './rules';

test.each([
  ['{"enabled":true,"threshold":0.3}', { enabled: true, threshold: 0.5 }],
  ['{"enabled":true,"threshold":1}', { enabled: true, threshold: 0.99 }],
  ['{"enabled":false,"threshold":"0.7"}', { enabled: false, threshold: 0.7 }],
  ['{"enabled":true,"threshold":null}', { enabled: true }],
  ['{"enabled":true,"threshold":"strict"}', { enabled: true }],
  ['{"enabled":"true"}', null],
  ['', null],
])('the setting %s', (text, setting) => {
  expect(parseRemoteNsfwSetting(text)).toEqual(setting);
});

test('pictures and videos are looked at, except animations', () => {
  const types = ['image/png', 'VIDEO/mp4', 'IMAGE/GIF', 'audio/mp4', ''];
  expect(types.filter(isDetectableMime)).toEqual(['image/png', 'VIDEO/mp4']);
});

describe('the channel', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  function open() {
    const channel = createChannel();
    const sent: string[] = [];
    channel.attach(text => sent.push(JSON.parse(text).dataUrl));
    const hear = (message: object) => channel.handleMessage(JSON.stringify(message));
    const classify = (picture: string) => channel.classify(picture).catch(({ message }) => message);
    return { channel, sent, hear, classify };
  }

  test('sends one picture at a time, each with its own time, and drops a late answer', async () => {
    const { sent, hear, classify } = open();
    hear({ type: 'warmup', ok: true, backend: 'cpu' });
    const [first, second] = [classify('one'), classify('two')];
    await jest.advanceTimersByTimeAsync(7999);
    expect(sent).toEqual(['one']);

    await jest.advanceTimersByTimeAsync(7000);
    hear({ type: 'result', id: '1', scores: { porn: 1 } });
    hear({ type: 'result', id: 2, scores: { sexy: '0.25' } });
    expect([await first, await second]).toEqual(['timeout', { porn: 0, hentai: 0, sexy: 0.25 }]);
  });

  test('holds nothing up when the classifier fails or goes', async () => {
    const { channel, hear, classify } = open();
    const warming = channel.warmedUp(60_000);
    hear({ type: 'warmup', ok: false });
    await warming;
    expect(await classify('one')).toBe('not ready');

    hear({ type: 'warmup', ok: true });
    const outcomes = Promise.all([classify('two'), classify('three')]);
    await jest.advanceTimersByTimeAsync(0);
    channel.detach();
    expect(await outcomes).toEqual(['detached', 'not ready']);
  });
});
