/**
 * Work whose size a sender chooses is done by other processes, so that the one that carries the
 * messages never waits for it. A piece that takes too much time or memory ends with its process.
 */
import { type ChildProcess, fork } from 'node:child_process';
import { MINUTE } from '../../src/core/time/durations';
import { Refusal } from '../refusal';
import { createProcessTurns } from './turns';

/** What a person reads in place of what has become too much. */
export const TOO_LARGE = '文件过大，无法预览';

type Functions = Record<string, (...input: never[]) => Promise<unknown>>;

const HEAP_MEGABYTES = 512;
/** Starting one takes half a second. */
const KEPT_IDLE = MINUTE;
/** How a process ends by itself; a limit ends it otherwise. */
const FAILED = 1;

interface Answer {
  value?: unknown;
  failure?: string;
}

/** Calls what the module at `path` exports. What goes in and comes out is copied. */
export function createCrew<Module extends Functions>(path: string, longest = 15_000) {
  const idle = new Map<ChildProcess, NodeJS.Timeout>();
  const inTurn = createProcessTurns();

  function release(worker: ChildProcess): void {
    const dismiss = () => idle.delete(worker) && worker.kill();
    idle.set(worker, setTimeout(dismiss, KEPT_IDLE).unref());
  }

  function hire(): ChildProcess {
    const [kept] = idle.keys();
    if (kept) {
      clearTimeout(idle.get(kept));
      idle.delete(kept);
      return kept;
    }
    const worker = fork(require.resolve('./worker'), [path], {
      // Not this process's own: a test runner's would not fit.
      execArgv: ['--require', require.resolve('tsx/cjs'), `--max-old-space-size=${HEAP_MEGABYTES}`],
      serialization: 'advanced',
      stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    });
    worker.on('exit', () => idle.delete(worker));
    worker.on('error', () => worker.kill('SIGKILL'));
    // It never keeps this process alive.
    worker.unref();
    worker.channel?.unref();
    return worker;
  }

  async function send(name: keyof Module, input: unknown[]): Promise<unknown> {
    const worker = hire();
    const { promise, resolve, reject } = Promise.withResolvers<Answer>();
    const limit = setTimeout(() => worker.kill('SIGKILL'), longest);
    const end = (code: number | null) =>
      reject(
        code === FAILED ? new Error('the worker broke') : new Refusal('000413', TOO_LARGE, 413),
      );
    worker.once('message', resolve).once('exit', end).once('error', reject);
    worker.send({ name, input }, error => error && reject(error));
    try {
      const { value, failure } = await promise;
      release(worker);
      if (failure !== undefined) throw new Error(failure);
      return value;
    } finally {
      clearTimeout(limit);
      worker.off('message', resolve).off('exit', end).off('error', reject);
    }
  }

  return <Name extends keyof Module>(name: Name, ...input: Parameters<Module[Name]>) =>
    inTurn(() => send(name, input)) as ReturnType<Module[Name]>;
}
