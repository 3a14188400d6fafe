import { clamp } from '../../core/clamp';
import { useMessageStore } from '../../im/messages/messageStore';

const TICK = 150;
/** Milliseconds for which a finished upload still shows as such. */
const AFTERGLOW = 400;

/** For an upload that reports nothing: 0.6 after 3 s, 0.9 from 13 s on. */
const simulatedProgress = (seconds: number) =>
  Math.min(0.9, seconds < 3 ? (seconds / 3) * 0.6 : 0.6 + ((seconds - 3) / 10) * 0.3);

/**
 * Keeps a message's progress in the store, where it only ever rises. The entry also says that the
 * message is on its way: deleting the message or signing out takes it away.
 */
export function trackProgress(fingerprint: string) {
  const { setUploadProgress, clearUploadProgress } = useMessageStore.getState();
  const current = () => useMessageStore.getState().uploadProgress[fingerprint];
  const raise = (fraction: number) => {
    const shown = Math.round(fraction * 100) / 100;
    if (shown > (current() ?? 1)) setUploadProgress(fingerprint, shown);
  };
  const startedAt = Date.now();
  const ticking = setInterval(
    () => raise(simulatedProgress((Date.now() - startedAt) / 1000)),
    TICK,
  );
  setUploadProgress(fingerprint, 0);
  const upload = new AbortController();
  const stopWatching = useMessageStore.subscribe(() => {
    if (current() !== undefined) return;
    stopWatching();
    upload.abort();
  });

  return {
    isWanted: () => current() !== undefined,
    /** Ends an upload that is no longer wanted. */
    signal: upload.signal,
    report(fraction: number): void {
      clearInterval(ticking);
      raise(clamp(fraction, 0.01, 0.99));
    },
    /** Nothing moves while the upload waits for a network. */
    pause: () => clearInterval(ticking),
    finish(): void {
      clearInterval(ticking);
      raise(1);
      setTimeout(() => current() === 1 && clearUploadProgress(fingerprint), AFTERGLOW);
    },
    abandon(): void {
      clearInterval(ticking);
      clearUploadProgress(fingerprint);
    },
  };
}
