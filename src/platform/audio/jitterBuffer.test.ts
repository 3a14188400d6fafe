import { JitterBuffer } from './jitterBuffer';
import type { PlayerKind } from './pcm.types';

beforeEach(() => jest.useFakeTimers());

/** With the player's own queue, of which the test plays the first. */
function open(kind: PlayerKind) {
  const queue = new Set<string>();
  let count = 0;
  const jitter = new JitterBuffer(kind, () => {
    const id = String(++count);
    queue.add(id);
    return { id, withdraw: () => queue.delete(id) };
  });
  return {
    queue,
    add: (frames: number) => Array.from({ length: frames }, () => jitter.add(new Uint8Array())),
    play() {
      const [id = ''] = queue;
      queue.delete(id);
      jitter.played(id);
    },
  };
}

test('a short tail is played, and the delay of a stall is caught up within two seconds', () => {
  const { queue, add, play } = open('call');
  add(2);
  expect(queue.size).toBe(0);
  jest.advanceTimersByTime(80);
  expect(queue.size).toBe(2);

  add(40);
  expect(queue.size).toBe(30);
  for (let frame = 0; frame < 100; frame += 1) {
    play();
    add(1);
  }
  expect(queue.size).toBe(5);
});

test('after a gap sound goes on without a timer, as it must behind another app', () => {
  const { queue, add, play } = open('call');
  for (let talk = 0; talk < 2; talk += 1) {
    add(6);
    expect(queue.size).toBe(6);
    while (queue.size > 0) play();
  }
});

test('speech that comes all at once is heard to its end', () => {
  const { queue, add, play } = open('speech');
  add(250);
  jest.advanceTimersByTime(80);
  for (let frame = 0; frame < 150; frame += 1) play();
  add(250);
  expect(queue.size).toBe(350);
});
