export interface RecordingProgress {
  /** Milliseconds since the start. */
  position: number;
  /** Loudness in decibels, 0 at most. */
  metering?: number;
}

export interface Recording {
  /**
   * Frees the microphone. Resolves with the path of a new file in the cache directory: .m4a, or .wav
   * where a browser makes none.
   */
  stop(): Promise<string>;
}

/** Resolves once the microphone is heard, and reports every `PROGRESS_INTERVAL` from then on. */
export type StartRecording = (
  onProgress: (progress: RecordingProgress) => void,
) => Promise<Recording>;

export const PROGRESS_INTERVAL = 50;
export const BIT_RATE = 128_000;
