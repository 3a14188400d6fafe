interface Waiting {
  hasLeft: Promise<void>;
  moveDown(): void;
}

/** Files that were picked together are uploaded side by side, but go out in the order of the pick. */
export class Line {
  private readonly waiting = new Set<Waiting>();

  /** A message that goes out becomes the newest: `moveDown` keeps this one below it. */
  join(moveDown: () => void) {
    const turn = Promise.all([...this.waiting].map(({ hasLeft }) => hasLeft));
    let release = () => {};
    const hasLeft = new Promise<void>(resolve => {
      release = resolve;
    });
    const own = { hasLeft, moveDown };
    this.waiting.add(own);
    return {
      /** Comes when all before it have gone out or failed. */
      turn,
      leave: ({ isSent }: { isSent: boolean }) => {
        this.waiting.delete(own);
        if (isSent) for (const behind of this.waiting) behind.moveDown();
        release();
      },
    };
  }
}
