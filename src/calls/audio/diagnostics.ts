/** Lines for the log, which tell where a call's sound was lost: at the microphone or on the way. */
import { logDebug } from '../../core/log';
import { FRAME_MS, samplesOf } from '../../platform/audio/pcm.types';

/** Frames from one line to the next. */
const WINDOW = 50;
/** Peaks, of 32,767. */
const CLIPPED = 32_760;
const LOW = 500;
/** Milliseconds. */
const RELAY_INTERVAL = 3000;

/** Fifty times a second, so in one pass. */
export function analyzeFrame(frame: Uint8Array) {
  const samples = samplesOf(frame);
  let min = samples[0] ?? 0;
  let max = min;
  let squares = 0;
  for (let at = 0; at < samples.length; at += 1) {
    const sample = samples[at] ?? 0;
    if (sample < min) min = sample;
    if (sample > max) max = sample;
    squares += sample * sample;
  }
  const rms = Math.round(Math.sqrt(squares / samples.length));
  return { min, max, rms, peak: Math.max(Math.abs(min), Math.abs(max)) };
}

type Levels = ReturnType<typeof analyzeFrame>;

/** Of the frames that one microphone has handed on. */
export class CaptureDiagnostics {
  private readonly startedAt = Date.now();
  private readonly window: Levels[] = [];
  private frames = 0;
  private lastFrameAt?: number;
  private longestGap = 0;

  note(frame: Uint8Array): void {
    const now = Date.now();
    this.longestGap = Math.max(this.longestGap, now - (this.lastFrameAt ?? now));
    this.lastFrameAt = now;
    this.frames += 1;
    if (this.window.push(analyzeFrame(frame)) < WINDOW) return;
    const levels = describeLevels(this.window.splice(0));
    logDebug(`[AudioCapture::Diag] frames=${this.frames} ${this.describeLosses()} | ${levels}`);
    this.longestGap = 0;
  }

  finish(): void {
    if (this.frames === 0) return;
    const total = `frames=${this.frames} elapsed=${secondsSince(this.startedAt)}s`;
    logDebug(`[AudioCapture::Diag] FINAL: ${total} ${this.describeLosses()}`);
  }

  private describeLosses(): string {
    const expected = Math.round((Date.now() - this.startedAt) / FRAME_MS);
    return `expected~${expected} dropped~${expected - this.frames} maxGap=${this.longestGap}ms`;
  }
}

function describeLevels(window: readonly Levels[]): string {
  const all = (name: keyof Levels) => window.map(levels => levels[name]);
  const mean = (values: number[]) => Math.round(values.reduce((a, b) => a + b) / values.length);
  const peaks = all('peak');
  return [
    `peak=${Math.min(...all('min'))}..${Math.max(...all('max'))}`,
    `avgPeak=${mean(peaks)}`,
    `avgRms=${mean(all('rms'))}`,
    `clip=${peaks.filter(peak => peak >= CLIPPED).length}`,
    `low=${peaks.filter(peak => peak < LOW).length}`,
  ].join(' ');
}

/** Counts a relay's frames until it is stopped. A frame is "dropped" when it could not leave at once. */
export function relayDiagnostics(isOpen: () => boolean) {
  const begin = () => ({ sent: 0, received: 0, dropped: 0, since: Date.now() });
  let counts = begin();
  const timer = setInterval(() => {
    const { sent, received, dropped, since } = counts;
    const socket = `ws=${isOpen() ? 'OPEN' : 'CLOSED'} elapsed=${secondsSince(since)}s`;
    logDebug(`[VoiceRelay] diag: sent=${sent} recv=${received} dropped=${dropped} ${socket}`);
    counts = begin();
  }, RELAY_INTERVAL);
  return {
    count(what: 'sent' | 'received' | 'dropped'): void {
      counts[what] += 1;
    },
    stop: () => clearInterval(timer),
  };
}

const secondsSince = (time: number) => ((Date.now() - time) / 1000).toFixed(1);
