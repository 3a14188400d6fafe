import { asTexts } from '../../src/core/read';
import { FRAME_SAMPLES } from '../../src/platform/audio/pcm.types';
import { readDetails } from '../personas/details';
import { personasOf } from '../personas/personas';
import { PASSWORD } from '../seed';
import { openOffice, type TestOffice } from '../testing/office';
import { frameOf, TestSocket } from '../testing/testSocket';
import { aiOf } from './ai';

let office: TestOffice;
let persona: string;

beforeAll(async () => {
  office = await openOffice();
  const { context } = office.service;
  const [zhang] = office.ids;
  persona = personasOf(context).create(zhang, 'character', readDetails({ name: '小澄' })).id;
});
afterAll(() => office.service.stop());

async function open(userId: string, { name = persona, token = office.token(userId) } = {}) {
  return TestSocket.open(office, `/voice/ws/${name}?userId=${userId}&token=${await token}`);
}

function speak(socket: TestSocket, ...parts: [level: number, frames: number][]): void {
  for (const [level, frames] of parts) {
    for (let count = 0; count < frames; count += 1) socket.speak(frameOf(level));
  }
}

const toldTo = ({ controls }: TestSocket) =>
  controls
    .map(({ type }) => type)
    .filter(type => type !== 'llm_token')
    .join(' ');

test('only who shows their own token talks, and only to a persona of their own', async () => {
  const [zhang, li] = office.ids;
  await office.phone(zhang);
  const sockets = [
    await open(zhang, { token: Promise.resolve('') }),
    await open(zhang, { token: office.token(li) }),
    await open(li),
    await open(zhang, { name: li }),
  ];
  expect(await Promise.all(sockets.map(socket => socket.refusal))).toEqual([
    '登录已失效',
    '登录已失效',
    '无法与该角色通话',
    '无法与该角色通话',
  ]);
});

test('a conversation ends with its session, and with no other', async () => {
  const [zhang] = office.ids;
  const phone = office.service.context.accounts.byId(zhang)?.phone;
  const signIn = await office.request(zhang, '/auth/login', { phone, password: PASSWORD });
  const { accessToken, refreshToken } = asTexts(signIn.value, 'accessToken', 'refreshToken');
  const leaving = await open(zhang, { token: Promise.resolve(accessToken) });
  const staying = await open(zhang);

  await office.request(zhang, '/auth/logout', { refreshToken });
  expect(await leaving.refusal).toBe('登录已失效');
  speak(staying, [0, 3], [9000, 3]);
  await staying.next('vad_start');
  staying.close();
});

test('it hears speech above the noise, and answers at once', async () => {
  const socket = await open(office.ids[0]);
  // Noise, a click, and a sentence of a second with a short pause in it.
  speak(socket, [600, 20], [9000, 2], [600, 20], [9000, 20], [600, 10], [9000, 20], [600, 30]);
  expect((await socket.next('stt_final')).text).toBe('（演示：听到 1.0 秒语音，未识别）');
  await socket.next('tts_active');
  const { frames } = await socket.next('tts_done');
  expect(frames).toBeGreaterThan(200);
  expect(socket.frames).toHaveLength(Number(frames));
  expect(toldTo(socket)).toBe('vad_start vad_end stt_final tts_start tts_active tts_done');
});

test('who speaks up meanwhile is answered anew, and the former answer stays unspoken', async () => {
  const former = Promise.withResolvers<Int16Array>();
  const speech = new Int16Array(FRAME_SAMPLES);
  jest
    .spyOn(aiOf(office.service.context), 'speak')
    .mockReturnValueOnce(former.promise)
    .mockResolvedValueOnce(speech);
  const socket = await open(office.ids[0]);
  speak(socket, [0, 3], [9000, 20], [0, 30]);
  await socket.next('tts_start');
  socket.controls.splice(0);
  speak(socket, [9000, 3]);
  await socket.next('vad_start');
  former.resolve(speech);
  await socket.next('state');
  expect(toldTo(socket)).toBe('vad_start vad_end stt_final tts_start tts_active tts_done state');
});
