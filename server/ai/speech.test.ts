import { asTexts } from '../../src/core/read';
import { objectsOf } from '../objects/objects';
import { PASSWORD } from '../seed';
import { type Service, startService } from '../service';
import { encodeMp3, SAMPLE_RATE } from './audio';

let service: Service;
let accessToken = '';
beforeAll(async () => {
  service = await startService();
  const body = JSON.stringify({ phone: '13800000001', password: PASSWORD });
  const reply = await fetch(`${service.httpUrl}/api/auth/login`, { method: 'POST', body });
  ({ accessToken } = asTexts(await valueIn(reply), 'accessToken'));
});
afterAll(() => service.stop());

const ask = (path: string, body: string | FormData) =>
  fetch(`${service.httpUrl}/api/persona/any/voice/${path}`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${accessToken}` },
    body,
  });

/** Of a refusal, its words. */
async function valueIn(reply: Response): Promise<unknown> {
  const { value, message } = (await reply.json()) as { value: unknown; message: string };
  return value ?? message;
}

const hear = async (url: string) => valueIn(await ask('stt/url', JSON.stringify({ url })));
const stored = (bytes: Uint8Array) => objectsOf(service.context).put(bytes, 'a.mp3');

test('what it speaks it hears, without making up words', async () => {
  const speech = new Uint8Array(await (await ask('tts', '下午三点开会')).arrayBuffer());
  expect(await hear(stored(speech))).toMatch(/^（演示：听到 [12]\.\d 秒语音，未识别）$/);

  const form = new FormData();
  form.append('audio', new Blob([speech]), 'a.mp3');
  expect(await valueIn(await ask('chat', form))).toMatchObject({
    robotText: expect.stringMatching(/^【演示回复】/),
    audioBase64: expect.stringMatching(/.{1000}/),
  });
});

test('a text is read out, and orders the voice nothing', async () => {
  const speech = await (await ask('tts', '休息<break time="60s"/>一下')).arrayBuffer();
  expect(await hear(stored(new Uint8Array(speech)))).toMatch(/听到 \d\.\d 秒/);
});

test('silence is no text; what is no recording of the store is refused', async () => {
  expect(await hear(stored(await encodeMp3(new Int16Array(SAMPLE_RATE))))).toBe('');

  const playlist = '#EXTM3U\n#EXT-X-TARGETDURATION:9\n#EXTINF:9,\nsrc/assets/voice/zen.wav\n';
  expect(await hear(stored(Buffer.from(playlist)))).toBe('无法读取这段语音');
  expect(await hear(`${service.httpUrl}/settings.json`)).toBe('无法读取这段语音');
});
