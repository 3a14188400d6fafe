/** For tests that simulate a long time or chance. */

/** From here on all clocks of this process run that much faster: those of apps and of the service. */
export function speedUp(factor: number): void {
  const { Date: RealDate, setTimeout: realTimeout, setInterval: realInterval } = globalThis;
  const start = RealDate.now();
  const now = () => Math.floor(start + (RealDate.now() - start) * factor);
  globalThis.Date = class extends RealDate {
    constructor(...time: [number?]) {
      super(time[0] ?? now());
    }
    static override now = now;
  } as DateConstructor;
  const faster =
    (set: (run: () => void, milliseconds: number) => unknown) =>
    (run: (...args: unknown[]) => void, milliseconds = 0, ...args: unknown[]) =>
      set(() => run(...args), milliseconds / factor);
  globalThis.setTimeout = faster(realTimeout) as typeof setTimeout;
  globalThis.setInterval = faster(realInterval) as typeof setInterval;
}

/** The same numbers for the same seed. */
export function seeded(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}
