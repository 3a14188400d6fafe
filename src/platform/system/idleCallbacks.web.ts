/** Safari has no idle callbacks: there a short wait has to do. */
export function fillInIdleCallbacks(): void {
  window.requestIdleCallback ??= run => {
    const didTimeout = false;
    return window.setTimeout(run, 200, { didTimeout, timeRemaining: () => 0 });
  };
  window.cancelIdleCallback ??= clearTimeout;
}
