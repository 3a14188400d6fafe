/**
 * Everybody has a turn. What people want done waits in a line for each of them, and whoever has had
 * the least goes next: however much one person wants, it stands before nobody else's.
 */
import { AsyncLocalStorage } from 'node:async_hooks';
import { setImmediate as others } from 'node:timers/promises';
import { Refusal } from '../refusal';

const MOST_WAITING = 100;
/** Milliseconds. */
const LONGEST_PAUSE = 10;

interface Limits {
  /** Of one person's at once. With less than all there is always room for somebody else. */
  each: number;
  /** Of one person's. What comes then is refused. */
  waiting: number;
}

interface Line {
  waiting: (() => void)[];
  running: number;
  /** Milliseconds. */
  used: number;
}

/** For whom things are done at present, through all that they wait for. */
const served = new AsyncLocalStorage<{ line: string; userId?: string }>();
export const personServed = () => served.getStore()?.userId;
/** For somebody who has not said who they are. */
export const servedAt = <Result>(address: string, work: () => Result) =>
  served.run({ line: address }, work);

function createLines(atOnce: number, { each, waiting: mostWaiting }: Limits) {
  const lines = new Map<string, Line>();
  let running = 0;
  /** What whoever went last had used. A newcomer begins there, and not with all the time before. */
  let level = 0;

  function lineOf(whose: string): Line {
    const line = lines.get(whose) ?? { waiting: [], running: 0, used: 0 };
    if (line.waiting.length + line.running === 0) line.used = Math.max(line.used, level);
    lines.set(whose, line);
    return line;
  }

  function begin(line: Line): void {
    running += 1;
    line.running += 1;
    level = Math.max(level, line.used);
  }

  function callNext(): void {
    let next: Line | undefined;
    for (const line of lines.values()) {
      const isReady = line.waiting.length > 0 && line.running < each;
      if (isReady && line.used < (next?.used ?? Number.POSITIVE_INFINITY)) next = line;
    }
    if (!next) return;
    begin(next);
    next.waiting.shift()?.();
  }

  return async <Result>(work: () => Promise<Result>, { goesOn = false } = {}): Promise<Result> => {
    const line = lineOf(served.getStore()?.line ?? '');
    if (running < atOnce && line.running < each) begin(line);
    else if (line.waiting.length < mostWaiting) {
      await new Promise<void>(go => (goesOn ? line.waiting.unshift(go) : line.waiting.push(go)));
    } else throw new Refusal('000503', '当前使用人数较多，请稍后再试', 503);

    const start = performance.now();
    try {
      return await work();
    } finally {
      line.used += performance.now() - start;
      line.running -= 1;
      running -= 1;
      callNext();
      if (running === 0) lines.clear();
    }
  };
}

/** Of this very thread, which does one thing after the other. */
const onThread = createLines(1, { each: 1, waiting: Number.POSITIVE_INFINITY });

/** What comes until `work` waits for something is one turn. */
export const inOneTurn = <Result>(
  work: () => Result | Promise<Result>,
  options?: { goesOn: boolean },
) =>
  new Promise<Result>((resolve, reject) => {
    onThread(async () => {
      const start = performance.now();
      resolve(work());
      await others();
      const end = performance.now();
      // Each time round lets in one connection: who comes behind many must not wait a turn for each.
      while (performance.now() < end + Math.min((end - start) / 10, LONGEST_PAUSE)) await others();
    }, options).catch(reject);
  });

/** Begins when it is this person's turn. */
export const workFor = <Result>(userId: string, work: () => Result | Promise<Result>) =>
  served.run({ line: userId, userId }, () => inOneTurn(work));

/**
 * For what goes on after it has waited for something: that may have come for many at once. It comes
 * before what the same person wants besides, so that no more is begun than can be finished. Whoever
 * has not said who they are begins with it, behind all that came from their address before.
 */
export const nextTurn = () => inOneTurn(() => {}, { goesOn: personServed() !== undefined });

/** For work that is done elsewhere: runs so many at once. */
export function createTurns(atOnce: number, { each = atOnce } = {}) {
  const inLine = createLines(atOnce, { each, waiting: MOST_WAITING });
  return async <Result>(work: () => Promise<Result>): Promise<Result> => {
    try {
      return await inLine(work);
    } finally {
      await nextTurn();
    }
  };
}

/** For work in other processes: the last place is always somebody else's. */
export const createProcessTurns = () => createTurns(3, { each: 2 });
