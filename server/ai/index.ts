/** Speech to text and back. Phones put the id of a conversation or a message where the persona's goes. */
import { readFile, stat } from 'node:fs/promises';
import type { Context as Request } from 'hono';
import { asText } from '../../src/core/read';
import type { Context } from '../context';
import type { Feature } from '../feature';
import { objectsOf } from '../objects/objects';
import { bodyOf, formOf, Refusal, success, textOf } from '../replies';
import { aiOf } from './ai';
import { decode, encodeMp3 } from './audio';
import { conversationSockets } from './conversation';

const RECORDING = { bytes: 10 * 1024 * 1024, refusal: '语音过长' };
const MAX_TEXT = 1000;

export const speech = (context: Context): Feature => {
  const ai = aiOf(context);

  async function hear(file: Uint8Array | undefined): Promise<string> {
    const sound = file && (await decode(file).catch(() => undefined));
    if (!sound) throw new Refusal('000400', '无法读取这段语音');
    return ai.transcribe(sound);
  }

  return {
    api(api) {
      api.post('/persona/:id/voice/stt', async request =>
        success(await hear(await audioOf(request))),
      );

      api.post('/persona/:id/voice/stt/url', async request => {
        const file = objectsOf(context).fileAt(asText((await bodyOf(request)).url) ?? '');
        if (file && (await stat(file)).size > RECORDING.bytes) {
          throw new Refusal('000413', RECORDING.refusal, 413);
        }
        return success(await hear(file ? await readFile(file) : undefined));
      });

      api.post('/persona/:id/voice/tts', async request => {
        const text = (await textOf(request)).trim();
        // The caller takes any reply of status 200 for sound.
        if (!text || text.length > MAX_TEXT) {
          throw new Refusal('000400', `请输入 1 到 ${MAX_TEXT} 个字`, 400);
        }
        const sound = await encodeMp3(await ai.speak(text));
        return request.body(sound, 200, { 'Content-Type': 'audio/mpeg' });
      });

      api.post('/persona/:id/voice/chat', async request => {
        const userText = await hear(await audioOf(request));
        let robotText = '';
        for await (const piece of ai.reply([{ role: 'user', content: userText }])) {
          robotText += piece;
        }
        const sound = await encodeMp3(await ai.speak(robotText));
        return success({ userText, robotText, audioBase64: Buffer.from(sound).toString('base64') });
      });
    },
    sockets: conversationSockets(context),
    stop: ai.stop,
  };
};

async function audioOf(request: Request): Promise<Uint8Array | undefined> {
  const { audio } = await formOf(request, RECORDING);
  const [file] = [audio].flat();
  return typeof file === 'object' ? new Uint8Array(await file.arrayBuffer()) : undefined;
}
