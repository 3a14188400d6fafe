export interface SoundPlayer {
  play(onEnd: (finished: boolean) => void): void;
  stop(): void;
  reset(): void;
  release(): void;
}

export interface Sounds {
  setCategory(category: 'Ambient'): void;
  /** `file` is what `require('…mp3')` gives. */
  load(file: number | string, done: (error?: Error) => void): SoundPlayer;
  /** The microphone of a voice message would hear whatever sounds now. */
  areUnwanted(): boolean;
}
