import { runInBackground } from './background';

test('work whose code did not load is begun later, and ends with the rest', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockImplementation();
  const end = jest.fn();
  const begin = jest.fn(() => end);
  const calls = jest.fn(async () => begin).mockRejectedValueOnce(new Error('no network'));
  const stop = runInBackground(Promise.resolve(), { calls });
  await jest.advanceTimersByTimeAsync(60_000);
  expect(begin).toHaveBeenCalledTimes(1);
  stop();
  expect(end).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
