import type { OutgoingMessage } from '../../im/messages/outgoingMessage';

interface Waiting {
  hasLeft: Promise<void>;
  placeholder(): OutgoingMessage | null;
}

/** Files that belong together are uploaded side by side, but go out in the order of joining. */
export class Line {
  private readonly waiting = new Set<Waiting>();

  /** `placeholder` is what shows until the message goes out; null when it never will. */
  join(placeholder: Waiting['placeholder']) {
    const turn = Promise.all([...this.waiting].map(({ hasLeft }) => hasLeft));
    let release = () => {};
    const hasLeft = new Promise<void>(resolve => {
      release = resolve;
    });
    const own = { hasLeft, placeholder };
    this.waiting.add(own);
    return {
      /** Comes when all before it have gone out or failed. */
      turn,
      /** Returns the placeholders of those behind it. */
      leave: (): OutgoingMessage[] => {
        this.waiting.delete(own);
        release();
        return [...this.waiting].flatMap(({ placeholder }) => placeholder() ?? []);
      },
    };
  }
}
