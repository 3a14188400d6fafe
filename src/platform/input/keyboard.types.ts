import type { Unsubscribe } from '../unsubscribe';

export interface KeyboardFeed {
  onShown(listener: (height: number) => void): Unsubscribe;
  onHidden(listener: () => void): Unsubscribe;
  dismiss(): void;
  /** Whether there are real keys, so that a field may take the focus and nothing gets covered. */
  hasKeys(): boolean;
  /** Enter on real keys sends; with Shift it begins a new line, and in an unfinished word it ends that. */
  isSendKey(event: { nativeEvent: { key: string } }): boolean;
}
