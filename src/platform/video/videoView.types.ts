import type { Ref } from 'react';

/** For Android, where the preview covers the player's own button. */
export interface VideoControls {
  /** Pauses, or plays on; at its end from the start. */
  toggle(): void;
}

/** A video fitted into the space it gets, with the system's own controls. */
export interface VideoViewProps {
  ref?: Ref<VideoControls>;
  uri: string;
  /** Off holds the position. */
  isPlaying: boolean;
  onError(): void;
}
