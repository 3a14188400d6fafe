import { holdRecording } from '../../platform/audio/oneRecording';
import { startRecording } from '../../platform/audio/recorder';
import type { RecordingProgress } from '../../platform/audio/recorder.types';
import { createRecorder } from './recorder';
import { IDLE, type RecordingEvent, step } from './recording';

jest.mock('../../platform/audio/recorder', () => ({ startRecording: jest.fn() }));

/** Events in short: a number is the position, a pair the finger's movement. */
function effectsOf(script: string): string {
  let state = IDLE;
  const effects = script.split(' ').flatMap(word => {
    const [dx = Number.NaN, dy] = word.split(',').map(Number);
    const event = Number.isNaN(dx)
      ? { type: word }
      : dy === undefined
        ? { type: 'progress', position: dx }
        : { type: 'move', dx, dy };
    const [next, effect] = step(state, event as RecordingEvent);
    state = next;
    return effect?.type === 'stop' ? `${effect.outcome}:${effect.duration}` : (effect?.type ?? []);
  });
  return effects.join(' ');
}

test.each([
  ['1000 lift', 'voice:1000'],
  ['999 lift', 'tooShort:999'],
  ['2000 89,-79 lift', 'voice:2000'],
  ['2000 90,0 lift', 'text:2000'],
  ['500 200,-80 lift', 'cancel:500'],
  ['2000 0,-100 0,0 lift', 'voice:2000'],
  ['2000 abort', 'cancel:2000'],
  ['90,0 60020 60070 0,-100 lift', 'text:60000'],
  ['2000 lift press 0,-100 abort', 'voice:2000'],
  ['2000 lift ended press', 'voice:2000 ask'],
  ['2000 abort press ended permitted started 1500 lift', 'cancel:2000 ask start voice:1500'],
  ['2000 lift press lift ended', 'voice:2000'],
])('while recording, %s ends in %s', (script, effects) => {
  expect(effectsOf(`press permitted started ${script}`)).toBe(`ask start ${effects}`);
});

test.each([
  ['press lift permitted', 'ask'],
  ['press lift press permitted', 'ask start'],
  ['press permitted lift press started', 'ask start tooShort:0'],
  ['press permitted abort started', 'ask start cancel:0'],
])('before the microphone runs, %s gives %s', (script, effects) => {
  expect(effectsOf(script)).toBe(effects);
});

test('who begins to talk hears no other recording any more', async () => {
  const events: string[] = [];
  holdRecording(() => events.push('silence'));
  jest.mocked(startRecording).mockImplementation(async () => {
    events.push('recording');
    return { stop: async () => 'voice.m4a' };
  });
  createRecorder({ onRecorded() {}, onNotice() {} }).dispatch({ type: 'press' });
  await new Promise(resolve => setTimeout(resolve));
  expect(events).toEqual(['silence', 'recording']);
});

test('a recording that could not be ended is not passed off as one', async () => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  let report = (_: RecordingProgress) => {};
  jest.mocked(startRecording).mockImplementation(async onProgress => {
    report = onProgress;
    return { stop: () => Promise.reject(new Error('no index')) };
  });
  const listener = { onRecorded: jest.fn(), onNotice: jest.fn() };
  const { store, dispatch } = createRecorder(listener);
  const settle = () => new Promise(resolve => setTimeout(resolve));

  dispatch({ type: 'press' });
  await settle();
  report({ position: 3000 });
  dispatch({ type: 'lift' });
  await settle();

  expect(listener.onNotice.mock.calls).toEqual([['录音失败，请重试']]);
  expect(listener.onRecorded).not.toHaveBeenCalled();
  expect(store.getState().state).toBe(IDLE);
});
