/**
 * Stands in for the models of the real service, and says so wherever a person could take it for one.
 * Sound is samples at `SAMPLE_RATE`.
 */
import { join } from 'node:path';
import { MessageChannel, Worker } from 'node:worker_threads';
import { createTurns } from '../beside/turns';
import { shared } from '../feature';
import { SAMPLE_RATE } from './audio';
import { AUDIBLE } from './voiceActivity';

export interface Turn {
  role: 'system' | 'user' | 'assistant';
  content: string;
}

export const aiOf = shared(() => {
  let speaker: Worker | undefined;
  // It speaks one text after another.
  const inTurn = createTurns(1);

  return {
    /** The answer to the last turn, in pieces as a model would write them. */
    async *reply(turns: readonly Turn[], signal?: AbortSignal): AsyncGenerator<string> {
      const said = turns.findLast(({ role }) => role === 'user')?.content ?? '';
      const answer = `【演示回复】本地服务没有接入大模型。你说的是：${said.slice(0, 200)}`;
      for (const piece of answer.match(/.{1,4}/gsu) ?? []) {
        if (signal?.aborted) return;
        yield piece;
      }
    },

    /** Never invents words. Silence gives an empty text. */
    transcribe(sound: Int16Array): string {
      if (!sound.some(sample => Math.abs(sample) > AUDIBLE)) return '';
      return `（演示：听到 ${(sound.length / SAMPLE_RATE).toFixed(1)} 秒语音，未识别）`;
    },

    /** In a synthetic voice. */
    speak: (text: string) =>
      inTurn(() => {
        speaker ??= new Worker(join(__dirname, 'speaker.mjs'), { execArgv: [] }).on('error', () => {
          speaker = undefined;
        });
        const worker = speaker;
        const { port1: replies, port2: port } = new MessageChannel();
        return new Promise<Int16Array>((resolve, reject) => {
          replies.once('message', resolve);
          // A thread that ends takes its ports with it.
          replies.once('close', () => reject(new Error('The speaker has stopped')));
          worker.postMessage({ text, sampleRate: SAMPLE_RATE, port }, [port]);
        }).finally(() => replies.close());
      }),

    async stop(): Promise<void> {
      await speaker?.terminate();
    },
  };
});
