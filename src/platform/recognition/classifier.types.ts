/** Runs the picture classifier out of sight, as long as it is mounted. Both ways go JSON texts. */
export interface ClassifierProps {
  /** It begins to load: at first, and again when the system has ended its process. */
  onStart(send: (text: string) => void): void;
  onMessage(text: string): void;
  /** It could not be loaded. */
  onError(): void;
}
