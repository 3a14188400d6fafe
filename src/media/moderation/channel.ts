/** The messages to and from the classifier, which takes one picture at a time. */
import { oneAtATime } from '../../core/async/oneAtATime';
import { parseOrNothing } from '../../core/json';
import { asFields, asNumber, asText, isFields } from '../../core/read';
import type { NsfwScores } from './rules';

type Backend = 'webgl' | 'cpu' | 'unknown';

/** Milliseconds, from the moment a picture is sent. */
const TIMEOUTS: Record<Backend, number> = { webgl: 3000, unknown: 3000, cpu: 8000 };

export function createChannel() {
  let send: ((text: string) => void) | undefined;
  let status: 'awaited' | 'ready' | 'failed' = 'awaited';
  let backend: Backend = 'unknown';
  let lastId = 0;
  let pending: { id: string; settle(outcome: NsfwScores | Error): void } | undefined;
  const onWarmup = new Set<() => void>();
  const inTurn = oneAtATime();

  const endWaiting = () => {
    for (const wake of onWarmup) wake();
  };

  const request = (dataUrl: string) =>
    new Promise<NsfwScores>((resolve, reject) => {
      if (status !== 'ready') throw new Error('not ready');
      const id = String(++lastId);
      const settle = (outcome: NsfwScores | Error) => {
        clearTimeout(timer);
        if (pending?.id === id) pending = undefined;
        if (outcome instanceof Error) reject(outcome);
        else resolve(outcome);
      };
      const timer = setTimeout(() => settle(new Error('timeout')), TIMEOUTS[backend]);
      pending = { id, settle };
      send?.(JSON.stringify({ id, type: 'classify', dataUrl }));
    });

  return {
    isReady: () => status === 'ready',
    getBackend: () => backend,

    attach(sendToPage: (text: string) => void): void {
      send = sendToPage;
      backend = 'unknown';
      status = 'awaited';
    },

    /** The classifier has gone, or never came. */
    detach(): void {
      send = undefined;
      backend = 'unknown';
      status = 'awaited';
      endWaiting();
      pending?.settle(new Error('detached'));
    },

    handleMessage(text: string): void {
      const message = asFields(parseOrNothing(text));
      if (message.type === 'warmup') {
        if (message.backend === 'webgl' || message.backend === 'cpu') backend = message.backend;
        status = message.ok === true && send ? 'ready' : 'failed';
        endWaiting();
      }
      const isAnswer = message.type === 'result' || message.type === 'error';
      if (!isAnswer || !pending || asText(message.id) !== pending.id) return;
      const { scores } = message;
      if (message.type === 'error' || !isFields(scores)) {
        pending.settle(new Error(asText(message.message) ?? 'nsfw error'));
        return;
      }
      const score = (name: keyof NsfwScores) => asNumber(scores[name]) ?? 0;
      pending.settle({ porn: score('porn'), hentai: score('hentai'), sexy: score('sexy') });
    },

    /** Resolves when the model has loaded or failed to, or the time is up. */
    warmedUp: (timeout: number) =>
      new Promise<void>(resolve => {
        if (status !== 'awaited') return resolve();
        const wake = () => {
          clearTimeout(timer);
          onWarmup.delete(wake);
          resolve();
        };
        const timer = setTimeout(wake, timeout);
        onWarmup.add(wake);
      }),

    classify: (dataUrl: string) => inTurn(() => request(dataUrl)),
  };
}

export const nsfwWebViewHost = createChannel();
