import { atTime } from './atTime';

const HOUR = 3_600_000;

afterEach(() => jest.useRealTimers());

test('what is due in the evening comes on time, though the computer has slept over noon', () => {
  jest.useFakeTimers({ now: 0 });
  const heard: number[] = [];
  atTime(9 * HOUR, () => heard.push(Date.now()));
  // The timers stand still meanwhile.
  jest.setSystemTime(4 * HOUR);
  jest.runAllTimers();
  expect(heard).toEqual([9 * HOUR]);
});
