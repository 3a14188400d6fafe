import { JitterBuffer } from './jitterBuffer';

test('a short tail is played, and the delay of a stall is caught up within two seconds', () => {
  jest.useFakeTimers();
  const queue = new Set<string>();
  let count = 0;
  const jitter = new JitterBuffer(() => {
    const id = String(++count);
    queue.add(id);
    return { id, withdraw: () => queue.delete(id) };
  });
  const add = (frames: number) =>
    Array.from({ length: frames }, () => jitter.add(new Uint8Array()));

  add(2);
  expect(queue.size).toBe(0);
  jest.advanceTimersByTime(80);
  expect(queue.size).toBe(2);

  add(40);
  expect(queue.size).toBe(30);
  for (let frame = 0; frame < 100; frame += 1) {
    const [id = ''] = queue;
    queue.delete(id);
    jitter.played(id);
    add(1);
  }
  expect(queue.size).toBe(5);
});
