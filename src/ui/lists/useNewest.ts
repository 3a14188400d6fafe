import { useCallback, useLayoutEffect, useRef } from 'react';

/**
 * The same function at each drawing, which does what the newest one would. For the rows of a long list:
 * a tick then draws its own row, not the hundreds around it.
 */
export function useNewest<Args extends unknown[], Result>(act: (...args: Args) => Result) {
  const newest = useRef(act);
  useLayoutEffect(() => {
    newest.current = act;
  });
  return useCallback((...args: Args) => newest.current(...args), []);
}
