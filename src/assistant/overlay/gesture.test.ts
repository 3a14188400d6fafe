import { recognizeGestures } from './gesture';

jest.useFakeTimers();

// A number waits that many milliseconds; a pair moves the finger.
test.each([
  [['down', [8, -8], 299, 'up', 249], []],
  [['down', [8, -8], 299, 'up', 250], ['tap']],
  [['down', 'up', 200, 'down', 100, 'up', 999], ['doubleTap']],
  [
    ['down', 'up', 250, 'down', 'up', 999],
    ['tap', 'tap'],
  ],
  [['down', 'up', 'down', 300, [40, 0], 'up', 999], ['longPress']],
  [
    ['down', 'up', 'down', [0, 12], 999, [0, 2], 'up', 999],
    ['drag', 'drag', 'drop'],
  ],
  [
    ['down', [12, 0], 'cancel', 999],
    ['drag', 'drop'],
  ],
  [['down', 'cancel', 999], []],
] as const)('%j is %j', (steps, expected) => {
  const told: string[] = [];
  const finger = recognizeGestures(({ type }) => told.push(type));
  for (const step of steps) {
    if (typeof step === 'number') jest.advanceTimersByTime(step);
    else if (typeof step === 'string') finger[step]();
    else finger.move(step[0], step[1]);
  }
  finger.cancel();
  expect(told).toEqual(expected);
});
