/*
 * Tests the browser's push client against a played socket and a played `Notification`. The first
 * test drives one connection through timeout, close, retry and opening on fake timers; the second
 * calls `arrive` directly.
 */
import { PlayedSocket } from '../../../test/doubles/webSocket';
import { arrive, pushSdk } from './push.web';

test('a browser gives up a handshake without an answer: the chat has to wait behind it', async () => {
  jest.useFakeTimers();
  PlayedSocket.install();
  const localStorage = { getItem: () => null };
  Object.assign(globalThis, { location: { origin: 'http://phone.example' }, localStorage });
  pushSdk.init({ appKey: '', channel: '', production: false });
  await jest.advanceTimersByTimeAsync(10_000);
  expect(PlayedSocket.latest.close).toHaveBeenCalledTimes(1);
  // The played socket's close is announced by hand; only this starts the wait of 1000 ms before
  // the second socket.
  PlayedSocket.latest.onclose({});
  await jest.advanceTimersByTimeAsync(1000);
  expect(PlayedSocket.made).toHaveLength(2);
  PlayedSocket.latest.onopen();
  // Opening has cleared the timeout of 10 seconds, so a minute without messages closes nothing.
  await jest.advanceTimersByTimeAsync(60_000);
  expect(PlayedSocket.latest.close).not.toHaveBeenCalled();
  jest.useRealTimers();
});

test('a phone whose browser lets no page notify says so: the reminder shows on the page', () => {
  class Notification {
    static permission = 'granted';
    constructor() {
      throw new TypeError('Illegal constructor');
    }
  }
  // Permission is granted, so `arrive` gets as far as the constructor, and false can only come
  // from its throwing.
  Object.assign(globalThis, { Notification, localStorage: { getItem: () => null } });
  expect(arrive({ messageID: '1001', title: '上班打卡提醒' })).toBe(false);
});
