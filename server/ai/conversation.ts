/** The spoken conversation with a persona: it listens, answers in text and sound, and can be interrupted. */
import { setTimeout as wait } from 'node:timers/promises';
import type { WebSocket } from 'ws';
import { FRAME_MS, FRAME_SAMPLES } from '../../src/platform/audio/pcm.types';
import { workFor } from '../beside/turns';
import type { Context } from '../context';
import { hearFrames, lastPartOf, sendAway, sendControl, sendSpeech, signedInUser } from '../frames';
import type { Sockets } from '../http';
import { aiOf, type Turn } from './ai';
import { promptOfPersona } from './personaAccess';
import { VoiceActivity } from './voiceActivity';

/** Milliseconds without a frame after which somebody has finished. */
const NO_MORE_FRAMES = 800;

export const conversationSockets = (context: Context): Sockets => ({
  '/voice/ws/'(socket, query, path) {
    const userId = signedInUser(socket, query, context.accounts);
    if (!userId) return;
    const prompt = promptOfPersona(context, { userId, personaUsername: lastPartOf(path) });
    if (prompt === undefined) return sendAway(socket, '无法与该角色通话');
    converse(context, socket, userId, [{ role: 'system', content: prompt }]);
  },
});

function converse(context: Context, socket: WebSocket, userId: string, turns: Turn[]): void {
  const ai = aiOf(context);
  const tell = (type: string, fields?: object) => sendControl(socket, { type, ...fields });
  let answering = new AbortController();

  async function answer(sound: Int16Array, signal: AbortSignal): Promise<void> {
    const said = ai.transcribe(sound);
    tell('stt_final', { text: said });
    turns.push({ role: 'user', content: said });
    let reply = '';
    for await (const text of ai.reply(turns, signal)) {
      reply += text;
      tell('llm_token', { text });
    }
    turns.push({ role: 'assistant', content: reply });
    tell('tts_start');
    const speech = await ai.speak(reply);
    signal.throwIfAborted();
    await say(speech, signal);
    tell('state', { state: 'idle' });
  }

  /** Sends it as fast as the phone takes it, and is done when it has been heard. */
  async function say(speech: Int16Array, signal: AbortSignal): Promise<void> {
    tell('tts_active');
    const begin = performance.now();
    let frames = 0;
    for (; (frames + 1) * FRAME_SAMPLES <= speech.length && !signal.aborted; frames += 1) {
      const frame = speech.subarray(frames * FRAME_SAMPLES, (frames + 1) * FRAME_SAMPLES);
      await sendSpeech(socket, frame);
    }
    tell('tts_done', { frames });
    await wait(begin + frames * FRAME_MS - performance.now(), undefined, { signal });
  }

  const activity = new VoiceActivity({
    begin() {
      answering.abort();
      tell('vad_start');
    },
    end(sound) {
      tell('vad_end');
      answering = new AbortController();
      const { signal } = answering;
      workFor(userId, () => answer(sound, signal)).catch(error => {
        if (signal.aborted) return;
        context.log(`[voice] The answer failed: ${error}`);
        tell('error');
      });
    },
  });

  const pause = setTimeout(() => activity.finish(), NO_MORE_FRAMES);
  hearFrames(socket, {
    onAudio(frame) {
      pause.refresh();
      activity.hear(frame);
    },
    onControl: ({ type }) => type === 'interrupt' && answering.abort(),
  });
  socket.on('close', () => {
    clearTimeout(pause);
    answering.abort();
  });
}
