/** A video fitted into the space it gets, with the system's own controls. */
export interface VideoViewProps {
  uri: string;
  /** Off holds the position. */
  isPlaying: boolean;
  onError(): void;
}
