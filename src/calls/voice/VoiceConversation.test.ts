import { setActivity } from '../../../test/doubles/activity';
import { sound } from '../../../test/doubles/pcm';
import { PlayedSocket } from '../../../test/doubles/webSocket';
import { APP_CONFIG } from '../../core/config';
import { conversationAddress } from '../addresses';
import { encode, encodeControl, FrameType, readControl } from '../audio/frameCodec';
import { VoiceConversation } from './VoiceConversation';

jest.mock('../../platform/audio/pcm', () => require('../../../test/doubles/pcm'));
jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../../platform/network/reachability', () => ({
  reachability: { subscribe: () => () => {} },
}));
jest.mock('../../core/device/permissions', () => ({
  permissions: { request: async () => 'granted' },
}));
jest.mock('../../auth/sessionManager', () => ({
  authSessionManager: { getValidAccessToken: async () => 'secret' },
}));
jest.spyOn(console, 'debug').mockImplementation();

const pass = jest.advanceTimersByTimeAsync;
let conversation: VoiceConversation;

function tell(...messages: (string | object)[]): void {
  for (const message of messages) {
    const control = typeof message === 'string' ? { type: message } : message;
    PlayedSocket.latest.receive(encodeControl(FrameType.CONTROL_S2C, control));
  }
}

function isHeard(): boolean {
  const { sent } = PlayedSocket.latest;
  const before = sent.length;
  for (const speak of sound.microphones) speak(Uint8Array.of(1, 1));
  return sent.length > before;
}

async function connect() {
  void conversation.connect();
  await pass(0);
  PlayedSocket.latest.onopen();
  await pass(0);
  isHeard();
}

beforeEach(async () => {
  jest.useFakeTimers();
  PlayedSocket.install();
  conversation = new VoiceConversation('persona');
  await connect();
});
afterEach(() => conversation.disconnect());

test('the microphone is closed until the answer has faded, and not opened into the next', async () => {
  tell('tts_active', { type: 'tts_done', frames: 100 });
  await pass(3000);
  expect(isHeard()).toBe(false);
  tell('tts_active');
  await pass(1000);
  expect(isHeard()).toBe(false);
  // This answer never says that it is over.
  await pass(2000);
  expect(isHeard()).toBe(true);
});

test('an answer of which all has come is still spoken, and can be interrupted', async () => {
  tell('tts_active');
  for (let frame = 0; frame < 250; frame += 1) {
    PlayedSocket.latest.receive(encode(FrameType.AUDIO_S2C, Uint8Array.of(1, 1)));
  }
  tell({ type: 'state', state: 'idle' });
  await pass(4900);
  expect(isHeard()).toBe(false);
  tell('vad_start');
  expect([...sound.players]).toEqual([{ heard: [] }]);
});

test('a long answer that was left keeps nobody silent after the return', async () => {
  for (let frame = 0; frame < 3000; frame += 1) {
    PlayedSocket.latest.receive(encode(FrameType.AUDIO_S2C, Uint8Array.of(1, 1)));
  }
  conversation.disconnect();
  await connect();
  tell('tts_active', 'tts_done');
  await pass(2000);
  expect(isHeard()).toBe(true);
});

test('nothing is sent while the app is in the background', () => {
  setActivity('background');
  expect(isHeard()).toBe(false);
  setActivity('active');
  expect(isHeard()).toBe(true);
});

test("the user's mute outlasts the robot's answer", async () => {
  conversation.mute();
  tell('tts_active', 'tts_done');
  await pass(10_000);
  expect(isHeard()).toBe(false);
  tell('tts_active');
  conversation.unmute();
  expect(isHeard()).toBe(true);
});

test('an interrupted answer falls silent and stays out of the transcript', async () => {
  tell({ type: 'stt_final', text: '你好' }, { type: 'llm_token', text: '很长的' });
  PlayedSocket.latest.receive(encode(FrameType.AUDIO_S2C, Uint8Array.of(1, 1)));
  tell('vad_start', 'vad_end');
  expect(conversation.store.getState().state).toBe('listening');
  expect([...sound.players]).toEqual([{ heard: [] }]);
  const controls = PlayedSocket.latest.sent.filter(({ type }) => type === FrameType.CONTROL_C2S);
  expect(controls.map(({ payload }) => readControl(payload))).toEqual([{ type: 'interrupt' }]);

  PlayedSocket.latest.receive(encode(FrameType.CONTROL_S2C, Uint8Array.of(123)));
  const tokens = ['好', '的'].map(text => ({ type: 'llm_token', text }));
  tell({ type: 'stt_final', text: '停' }, ...tokens, { type: 'state', state: 'idle' });
  expect(conversation.store.getState().transcript.map(({ text }) => text)).toEqual([
    '你好',
    '停',
    '好的',
  ]);
});

test('a failed opening stays an error, with nothing left running', async () => {
  void conversation.connect();
  await pass(60_000);
  expect(conversation.store.getState()).toMatchObject({
    state: 'error',
    error: 'WebSocket connection timeout',
    isBrokenOff: true,
  });
  expect([PlayedSocket.made.length, sound.microphones.size, sound.players.size]).toEqual([2, 0, 0]);
});

test('the token goes to the main server, and to no other', async () => {
  expect(PlayedSocket.latest.address).toContain('token=secret');
  const { fullDuplex } = APP_CONFIG.voice;
  const elsewhere = fullDuplex.wsUrl.replace('/voice', '.example.org/voice');
  const setting = jest.replaceProperty(fullDuplex, 'wsUrl', elsewhere);
  expect(await conversationAddress('a/b')).toBe(`${elsewhere}/a%2Fb?userId=`);
  setting.restore();
});
