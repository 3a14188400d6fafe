import { PlayedSocket } from '../../../test/doubles/webSocket';
import { FrameSocket } from './FrameSocket';
import { CLOSED_FOR_GOOD, encode, FrameType } from './frameCodec';

const mockNetwork = { report: (_: { isConnected: boolean; type: string }) => {} };
jest.mock('../../platform/network/reachability', () => ({
  reachability: {
    subscribe(listener: typeof mockNetwork.report) {
      mockNetwork.report = listener;
      return () => {
        mockNetwork.report = () => {};
      };
    },
  },
}));

const pass = jest.advanceTimersByTimeAsync;
const onLost = jest.fn();
let socket: FrameSocket;

beforeEach(async () => {
  jest.useFakeTimers();
  onLost.mockClear();
  PlayedSocket.install();
  let tokens = 0;
  socket = new FrameSocket({
    address: () => `token ${++tokens}`,
    retryDelays: [500, 1000],
    queue: { limit: 2, whileOpening: true },
    pongTimeout: 10_000,
    onLost,
  });
  void socket.connect();
  await pass(0);
  PlayedSocket.latest.onopen();
});

test('it comes back with a fresh address and the newest sound, deaf to the old socket', async () => {
  const old = PlayedSocket.latest;
  old.onclose({});
  for (const byte of [1, 2, 3]) socket.sendAudioFrame(Uint8Array.of(byte));
  socket.sendControl({ type: 'interrupt' });
  await pass(500);
  PlayedSocket.latest.onopen();
  old.onclose({});
  await pass(20_000);
  expect(PlayedSocket.made.map(({ address }) => address)).toEqual(['token 1', 'token 2']);
  expect(PlayedSocket.latest.sent.map(({ payload }) => payload[0])).toEqual([2, 3]);
});

test('a server that stops answering is lost after the last attempt', async () => {
  await pass(30_000);
  PlayedSocket.latest.receive(encode(FrameType.HEARTBEAT));
  await pass(39_999);
  expect(PlayedSocket.latest.close).not.toHaveBeenCalled();
  await pass(1 + 500 + 10_000 + 1000 + 10_000);
  expect([PlayedSocket.made.length, onLost.mock.calls.length]).toEqual([3, 1]);
  expect(jest.getTimerCount()).toBe(0);
});

test('on the way out of the Wi-Fi it is renewed at once, as long as it is wanted', async () => {
  for (const type of ['WIFI', 'WIFI', 'CELLULAR']) mockNetwork.report({ isConnected: true, type });
  await pass(0);
  expect(PlayedSocket.made).toHaveLength(2);
  PlayedSocket.latest.onopen();
  socket.disconnect();
  mockNetwork.report({ isConnected: true, type: 'WIFI' });
  await pass(0);
  expect(PlayedSocket.made).toHaveLength(2);
});

test('closing, it tells the server whether it comes back', async () => {
  await pass(30_000 + 10_000 + 500);
  socket.disconnect();
  expect(PlayedSocket.made.map(({ close }) => close.mock.calls)).toEqual([[[4001]], [[1000]]]);
});

test('while timers stand still, what it hears reminds it of its heartbeat', () => {
  jest.setSystemTime(Date.now() + 30_001);
  for (let heard = 0; heard < 2; heard++) {
    PlayedSocket.latest.receive(encode(FrameType.AUDIO_S2C));
  }
  expect(PlayedSocket.latest.sent.map(({ type }) => type)).toEqual([FrameType.HEARTBEAT]);
});

test.each([
  ['has answered before', true],
  ['never answers heartbeats', false],
])('where no answer is due, a silent line counts as lost if it %s', async (_, answers) => {
  const relay = new FrameSocket({
    address: () => 'relay',
    pongTimeout: 10_000,
    isPongOptional: true,
    onLost,
  });
  void relay.connect();
  await pass(0);
  PlayedSocket.latest.onopen();
  if (answers) PlayedSocket.latest.receive(encode(FrameType.HEARTBEAT));
  await pass(40_000);
  expect(onLost).toHaveBeenCalledTimes(answers ? 1 : 0);
  relay.disconnect();
});

test('sent away, it does not try again', async () => {
  PlayedSocket.latest.onclose({ code: CLOSED_FOR_GOOD, reason: '通话已结束' });
  await pass(60_000);
  expect([PlayedSocket.made.length, onLost.mock.calls]).toEqual([1, [['通话已结束']]]);
});

test('disconnected while its token is renewed, it opens nothing', async () => {
  const late = new FrameSocket({ address: async () => 'late', onLost });
  const connecting = late.connect();
  late.disconnect();
  await expect(connecting).rejects.toThrow('WebSocket connection closed');
  await pass(0);
  expect(PlayedSocket.latest.address).toBe('token 1');
});

test('an Android phone closes a socket only once it is open, also one given up before', async () => {
  PlayedSocket.latest.onclose({});
  await pass(500 + 10_000);
  const late = PlayedSocket.latest;
  late.onopen();
  socket.disconnect();
  late.onopen();
  expect(late.close.mock.calls).toEqual([[4001], [4001], [1000]]);
});
