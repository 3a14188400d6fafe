/** In a busy group changes may come faster than answers: an answer that lacks one is better than none. */
const MOST_TRIES = 5;

/**
 * For what the server is asked for and this device changes too. An answer that was on its way during
 * a change may not know of it: it is dropped, and asked for again.
 */
export function answers() {
  let changes = 0;
  return {
    /** To be called with each change. */
    outdate(): void {
      changes += 1;
    },

    /** `keep` gets an answer that is no older than what it replaces, unless the changes never cease. */
    async take<Answer, Result>(
      ask: () => Promise<Answer>,
      keep: (answer: Answer) => Result | Promise<Result>,
    ): Promise<Result> {
      for (let tries = 1; ; tries += 1) {
        const before = changes;
        const answer = await ask();
        if (changes === before || tries === MOST_TRIES) return keep(answer);
      }
    },
  };
}
