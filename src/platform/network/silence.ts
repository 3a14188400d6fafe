export interface Watch {
  /** Ends the transfer: it has fallen silent, or nobody wants it any more. */
  signal: AbortSignal;
  hasFallenSilent(): boolean;
  /** To be called with all that moves. */
  moved(): void;
  stop(): void;
}

/** Milliseconds by which a timer may be late while the app is awake. */
const LATE = 5000;

/** A slow line takes as long as it takes: a transfer is given up only when nothing has moved for `limit` milliseconds. */
export function watchForSilence(limit: number, wish?: AbortSignal): Watch {
  const control = new AbortController();
  const end = () => control.abort();
  let isSilent = false;
  const startTimer = () => {
    const due = Date.now() + limit;
    return setTimeout(() => {
      // The app has slept, and could not have heard anything.
      if (Date.now() > due + LATE) {
        timer = startTimer();
        return;
      }
      isSilent = true;
      end();
    }, limit);
  };
  let timer = startTimer();
  wish?.addEventListener('abort', end);
  if (wish?.aborted) end();
  return {
    signal: control.signal,
    hasFallenSilent: () => isSilent,
    moved() {
      clearTimeout(timer);
      timer = startTimer();
    },
    stop() {
      clearTimeout(timer);
      wish?.removeEventListener('abort', end);
    },
  };
}

const uploads = new Set<Watch>();

/**
 * Of nine photos a phone or a browser sends some at a time. The others wait for these, and would seem
 * silent: they are given up only when no upload moves.
 */
export function watchUpload(limit: number, wish?: AbortSignal): Watch {
  const watch = watchForSilence(limit, wish);
  uploads.add(watch);
  return {
    ...watch,
    moved() {
      for (const upload of uploads) upload.moved();
    },
    stop() {
      uploads.delete(watch);
      watch.stop();
    },
  };
}
