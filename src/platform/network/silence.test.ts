/*
 * Tests when a watch gives a transfer up, on fake timers that also move `Date.now()`. The first
 * three tests use a watch on its own, the last one two uploads that share their movement.
 */
import { watchForSilence, watchUpload } from './silence';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a transfer goes on for as long as it moves, and ends when it falls silent', () => {
  const watch = watchForSilence(1000);
  // Ten steps of 900 ms make 9 seconds, nine times the limit, but no single gap reaches 1000 ms.
  for (let step = 0; step < 10; step += 1) {
    jest.advanceTimersByTime(900);
    watch.moved();
  }
  expect(watch.signal.aborted).toBe(false);
  jest.advanceTimersByTime(1000);
  expect([watch.signal.aborted, watch.hasFallenSilent()]).toEqual([true, true]);
});

test('the time that the app has slept is no silence', () => {
  const watch = watchForSilence(1000);
  // This moves the clock but fires no timer. The timer then finds itself a minute late, beyond the
  // 5 seconds allowed, and starts a whole new limit.
  jest.setSystemTime(Date.now() + 60_000);
  jest.advanceTimersByTime(1000);
  expect(watch.signal.aborted).toBe(false);
  jest.advanceTimersByTime(1000);
  expect(watch.signal.aborted).toBe(true);
});

test('who no longer wants it ends it, which is not taken for silence', () => {
  const wish = new AbortController();
  const watch = watchForSilence(1000, wish.signal);
  wish.abort();
  expect([watch.signal.aborted, watch.hasFallenSilent()]).toEqual([true, false]);
});

test('an upload waits for its turn as long as another one moves', () => {
  const [first, second] = [watchUpload(1000), watchUpload(1000)];
  jest.advanceTimersByTime(900);
  // This restarts the second upload's timer as well: it now ends at 1900 ms, 100 ms after the
  // first one stops at 1800.
  first.moved();
  jest.advanceTimersByTime(900);
  first.stop();
  expect(second.signal.aborted).toBe(false);
  jest.advanceTimersByTime(100);
  expect(second.hasFallenSilent()).toBe(true);
});
