/** Milliseconds. */
const LONGEST_WAIT = 60_000;

/**
 * Runs it when the clock says so. A timer that is set for hours stands still while the computer sleeps,
 * and one for more than 25 days fires at once. Returns what cancels it.
 */
export function atTime(time: number, run: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const look = () => {
    if (Date.now() < time) wait();
    else run();
  };
  const wait = () => {
    timer = setTimeout(look, Math.min(time - Date.now(), LONGEST_WAIT));
  };
  wait();
  return () => clearTimeout(timer);
}
