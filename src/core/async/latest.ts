/**
 * The newest request wins: `begin()` starts one and returns a test that stays true until the next
 * begins, so that a late answer can be dropped.
 */
export function latest() {
  let newest = 0;
  return {
    begin: () => {
      newest += 1;
      const mine = newest;
      return () => mine === newest;
    },
    /** Drops the answer of whatever is under way. */
    cancel: () => {
      newest += 1;
    },
  };
}
