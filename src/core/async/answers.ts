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

    /** `keep` gets an answer that is no older than what it replaces. */
    async take<Answer, Result>(
      ask: () => Promise<Answer>,
      keep: (answer: Answer) => Result | Promise<Result>,
    ): Promise<Result> {
      for (;;) {
        const before = changes;
        const answer = await ask();
        if (changes === before) return keep(answer);
      }
    },
  };
}
