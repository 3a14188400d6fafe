/** Speech to text and back. The server wants a persona's id in each path, and takes any other too. */
import { http } from '../../auth/http/http';
import { APP_CONFIG } from '../../core/config';
import { path } from '../../core/path';
import { asText, asTexts } from '../../core/read';
import { FileForm } from '../../platform/network/sendFile.types';
import { files } from '../../platform/storage/files';

const { stt, tts, voiceChat } = APP_CONFIG.voice;

export const voiceApi = {
  async stt(personaId: string, uri: string, name: string): Promise<{ text: string }> {
    const form = new FileForm(['audio', { uri, name, type: audioTypeOf(name) }]);
    return {
      text: asText(await http.post(path`/persona/${personaId}/voice/stt`, form, stt)) ?? '',
    };
  },

  sttUrl: async (personaId: string, url: string): Promise<string> =>
    asText(await http.post(path`/persona/${personaId}/voice/stt/url`, { url }, stt)) ?? '',

  /** Resolves with the path of the spoken text. */
  async tts(personaId: string, text: string): Promise<string> {
    const speech = await http.post<ArrayBuffer>(path`/persona/${personaId}/voice/tts`, text, {
      ...tts,
      headers: { 'Content-Type': 'text/plain' },
      responseType: 'arraybuffer',
    });
    const audioPath = newSpeechPath();
    await files.writeBytes(audioPath, new Uint8Array(speech));
    return audioPath;
  },

  /** One spoken turn: what was heard, and the answer as text and as sound. */
  async voiceChat(personaId: string, uri: string, name: string) {
    const form = new FileForm(['audio', { uri, name, type: 'audio/wav' }]);
    const reply = await http.post(path`/persona/${personaId}/voice/chat`, form, voiceChat);
    const { audioBase64, ...texts } = asTexts(reply, 'userText', 'robotText', 'audioBase64');
    const audioPath = newSpeechPath();
    await files.writeBase64(audioPath, audioBase64);
    return { ...texts, audioPath };
  },
};

const newSpeechPath = () => `${files.temporaryDirectory}/tts_${Date.now()}.mp3`;

function audioTypeOf(name: string): string {
  if (/\.(m4a|mp4)$/i.test(name)) return 'audio/mp4';
  if (/\.aac$/i.test(name)) return 'audio/aac';
  return /\.mp3$/i.test(name) ? 'audio/mpeg' : 'audio/wav';
}
