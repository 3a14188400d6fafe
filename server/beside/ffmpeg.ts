/** The one way to ffmpeg. What it reads comes from anybody. */
import { execFile } from 'node:child_process';
import { createProcessTurns } from './turns';

const LONGEST = 10_000;
const LARGEST_OUTPUT = 64 * 1024 * 1024;
/** For each thing that it keeps: a file can claim any size. */
const MOST_MEMORY = 256 * 1024 * 1024;

const inTurn = createProcessTurns();

interface Result {
  /** Undefined when it failed, or took too much. */
  output?: Buffer | undefined;
  words: string;
}

export function ffmpeg(args: readonly string[]): Promise<Result> {
  const limits = ['-max_alloc', String(MOST_MEMORY)];
  const options = {
    encoding: 'buffer',
    maxBuffer: LARGEST_OUTPUT,
    timeout: LONGEST,
    killSignal: 'SIGKILL',
  } as const;
  return inTurn(async () => {
    const { default: program } = await import('@ffmpeg-installer/ffmpeg');
    return new Promise<Result>(resolve => {
      execFile(program.path, [...limits, ...args], options, (error, output, words) =>
        resolve({ output: error ? undefined : output, words: words.toString() }),
      );
    });
  }).catch(error => ({ words: String(error) }));
}
