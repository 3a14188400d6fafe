/**
 * An iPhone shows one dialog at a time, a further one only from inside the last, and none while
 * another is leaving. What comes at the wrong moment is never seen, and nobody is told. So each
 * waits for its turn here. On other phones none is known here, and there is nothing to wait for.
 */

/** Milliseconds. Who is unmounted can't tell when it has faded out. */
const FADE = 500;
/** Nor can who was taken away by the system, which happens while the app is busy with something else. */
const PATIENCE = 2000;

/** `holding`: it has to stay for the one inside, which the system would take away in its place. */
export type Stage = 'away' | 'shown' | 'holding';

/** In the order in which they were opened. */
const turns = new Set<Turn>();
const waiting: (() => void)[] = [];

export class Turn {
  close = () => {};
  private isWanted = false;
  private stage: Stage = 'away';
  private leaving?: ReturnType<typeof setTimeout>;

  constructor(
    readonly within: Turn | undefined,
    private readonly draw: (stage: Stage) => void,
  ) {}

  get isDue(): boolean {
    return this.isWanted && (this.within?.isDue ?? true);
  }

  /** The system has not finished with it. */
  get isThere(): boolean {
    return this.stage !== 'away' || this.leaving !== undefined;
  }

  open(): void {
    this.isWanted = true;
    turns.delete(this);
    turns.add(this);
    goOn();
    if (this.stage === 'away') void this.askForRoom();
  }

  /** Its owner has closed it. */
  end(): void {
    this.isWanted = false;
    goOn();
  }

  /** Its owner has taken it out of the page. */
  unmount(): void {
    this.isWanted = false;
    if (this.isThere) this.leave(FADE);
    else turns.delete(this);
    goOn();
  }

  hasLeft(): void {
    clearTimeout(this.leaving);
    this.leaving = undefined;
    if (!this.isWanted) turns.delete(this);
    goOn();
  }

  /** One step towards what is wanted; false when there is none to take now. */
  goOn(): boolean {
    const before = this.stage;
    const others = [...turns].filter(turn => turn !== this && turn.isThere);
    const holds = others.some(({ within }) => within === this);
    if (this.stage !== 'away') {
      if (holds || this.isDue) this.show(holds ? 'holding' : 'shown');
      else this.leave(PATIENCE);
    } else if (
      this.isDue &&
      !this.isThere &&
      !others.some(({ within }) => within === this.within)
    ) {
      this.show('shown');
    }
    return this.stage !== before;
  }

  private async askForRoom(): Promise<void> {
    await dialogsSettled();
    if (this.isDue && !this.isThere) await closeWhere(turn => turn.standsBeside(this));
  }

  private standsBeside(other: Turn): boolean {
    if (this === other) return false;
    return this.within === other.within || (this.within?.standsBeside(other) ?? false);
  }

  private leave(patience: number): void {
    this.show('away');
    clearTimeout(this.leaving);
    this.leaving = setTimeout(() => this.hasLeft(), patience);
  }

  private show(stage: Stage): void {
    if (stage === this.stage) return;
    this.stage = stage;
    this.draw(stage);
  }
}

/** Before the system shows something of its own: resolves when no dialog is about to leave. */
export async function dialogsSettled(): Promise<void> {
  // What has just been closed is still to be drawn.
  await new Promise(resolve => setTimeout(resolve));
  if (!isSettled()) await new Promise<void>(resolve => waiting.push(resolve));
}

/**
 * Before a screen that an iPhone presents like a dialog, and that nobody in the dialogs has asked for:
 * closes them, the innermost first. One that can't be closed stays.
 */
export const closeDialogs = () => closeWhere(() => true);

async function closeWhere(isConcerned: (turn: Turn) => boolean): Promise<void> {
  const asked = new Set<Turn>();
  for (;;) {
    const last = [...turns].findLast(turn => turn.isDue && turn.isThere && isConcerned(turn));
    if (!last || asked.has(last)) return;
    asked.add(last);
    last.close();
    await dialogsSettled();
  }
}

const isSettled = () => [...turns].every(turn => turn.isDue || !turn.isThere);

function goOn(): void {
  while ([...turns].some(turn => turn.goOn())) {
    // Each step may make room for another.
  }
  if (isSettled()) for (const resume of waiting.splice(0)) resume();
}
