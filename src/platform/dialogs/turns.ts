/**
 * An iPhone shows one dialog at a time, a further one only from inside the last, and begins nothing
 * while one fades in or out. What comes at the wrong moment is never seen, what goes at the wrong
 * moment stays, and nobody is told. So each waits for its turn here. Elsewhere there is nothing to wait
 * for, and only `closeDialogs` knows of them.
 */

/** Milliseconds. A dialog that is unmounted can't tell when it has faded out. */
const FADE = 500;
/** Nor can who was taken away by the system, which happens while the app is busy with something else. */
const PATIENCE = 2000;

/**
 * `holding`: it stays even when its owner has closed it, until it has faded in, or for the one inside,
 * which the system would take away in its place.
 */
export type Stage = 'away' | 'shown' | 'holding';

/** In the order in which they were opened. */
const turns = new Set<Turn>();
const waiting: (() => void)[] = [];
let covers = 0;
/** How to close those that need no turn. */
const closers: (() => void)[] = [];

export class Turn {
  close = () => {};
  private onEnd = () => {};
  private isWanted = false;
  private stage: Stage = 'away';
  private fading?: ReturnType<typeof setTimeout>;

  constructor(
    readonly within: Turn | undefined,
    private readonly draw: (stage: Stage) => void,
  ) {}

  get isFading(): boolean {
    return this.fading !== undefined;
  }

  /** The system has not finished with it. */
  get isThere(): boolean {
    return this.stage !== 'away' || this.isFading;
  }

  private get isDue(): boolean {
    return covers === 0 && this.isWanted && (this.within?.isDue ?? true);
  }

  open(): void {
    this.isWanted = true;
    turns.delete(this);
    turns.add(this);
    goOn();
    void closeWhere(other => this.isDue && !this.isThere && other.standsBeside(this));
  }

  /** Its owner has closed it. */
  end(): void {
    this.isWanted = false;
    this.onEnd();
    goOn();
  }

  /** Its owner has taken it out of the page. */
  unmount(): void {
    if (this.isThere) {
      this.show('away');
      this.fade(FADE);
    }
    this.end();
    this.forget();
  }

  /** It has come, or it has left. */
  hasFaded(): void {
    clearTimeout(this.fading);
    this.fading = undefined;
    this.forget();
    goOn();
  }

  /** One step towards what is wanted; false when there is none to take now. */
  takeStep(): boolean {
    const before = this.stage;
    const others = [...turns].filter(turn => turn !== this && turn.isThere);
    const hasRoom = !this.within?.isFading && !others.some(({ within }) => within === this.within);
    if (before !== 'away') {
      const mustStay = this.isFading || others.some(({ within }) => within === this);
      if (mustStay) this.show('holding');
      else this.show(this.isDue ? 'shown' : 'away');
    } else if (this.isDue && !this.isFading && hasRoom) {
      this.show('holding');
    }
    return this.stage !== before;
  }

  /** Resolves to whether it ends. Its owner may refuse, and draws in a while that it does not. */
  async askToEnd(): Promise<boolean> {
    await new Promise<void>(resolve => {
      this.onEnd = resolve;
      setTimeout(resolve, FADE);
      this.close();
    });
    return !this.isDue;
  }

  private standsBeside(other: Turn): boolean {
    if (this === other) return false;
    return this.within === other.within || (this.within?.standsBeside(other) ?? false);
  }

  private show(stage: Stage): void {
    const before = this.stage;
    if (stage === before) return;
    this.stage = stage;
    if (stage === 'away' || before === 'away') this.fade(PATIENCE);
    this.draw(stage);
  }

  private fade(atMost: number): void {
    clearTimeout(this.fading);
    this.fading = setTimeout(() => this.hasFaded(), atMost);
  }

  private forget(): void {
    if (!this.isWanted && !this.isThere) turns.delete(this);
  }
}

/**
 * For a screen that an iPhone presents like a dialog, and that nobody in the dialogs has asked for:
 * they leave, and come back when the returned function is called. Their owners notice nothing.
 */
export function coverDialogs(): () => void {
  covers += 1;
  goOn();
  const uncover = () => {
    covers -= 1;
    goOn();
  };
  // The screen has yet to fade out.
  return () => void setTimeout(uncover, FADE);
}

/** Before the system shows something of its own: resolves when no dialog is coming or leaving. */
export async function dialogsSettled(): Promise<void> {
  if (turns.size === 0) return;
  // What has just been closed is still to be drawn.
  await new Promise(resolve => setTimeout(resolve));
  if (!isSettled()) await new Promise<void>(resolve => waiting.push(resolve));
}

/** For a dialog that needs no turn. It is open until the returned function is called. */
export function noteOpen(close: () => void): () => void {
  closers.push(close);
  return () => void closers.splice(closers.indexOf(close), 1);
}

/**
 * For a screen that somebody opens from outside of them, and that would lie beneath them: for good, the
 * innermost first. One that can't be closed stays.
 */
export function closeDialogs(): Promise<void> {
  for (const close of closers.toReversed()) close();
  return closeWhere(() => true);
}

async function closeWhere(isConcerned: (turn: Turn) => boolean): Promise<void> {
  for (;;) {
    await dialogsSettled();
    const last = [...turns].findLast(turn => turn.isThere && isConcerned(turn));
    if (!last || !(await last.askToEnd())) return;
  }
}

const isSettled = () => [...turns].every(turn => !turn.isFading);

function goOn(): void {
  while ([...turns].some(turn => turn.takeStep())) {
    // Each step may make room for another.
  }
  if (isSettled()) for (const resume of waiting.splice(0)) resume();
}
