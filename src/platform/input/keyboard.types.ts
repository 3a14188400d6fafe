import type { ScrollViewProps } from 'react-native';
import type { Unsubscribe } from '../unsubscribe';

export interface KeyboardFeed {
  onShown(listener: (height: number) => void): Unsubscribe;
  onHidden(listener: () => void): Unsubscribe;
  dismiss(): void;
  /** For a list whose browser half isn't React Native's: a drag puts the keyboard away, a tap doesn't. */
  aboveField: Pick<ScrollViewProps, 'keyboardDismissMode' | 'keyboardShouldPersistTaps'>;
  /** For the field that has the focus, as a dialog comes or goes: Android would leave it without one. */
  showSoon(): void;
  /**
   * For a button that takes what is written and empties the field: an iPhone corrects the last word as
   * the button is tapped, and the field says so a moment later.
   */
  afterCorrection(act: () => void): void;
  /** Whether there are real keys, so that a field may take the focus and nothing gets covered. */
  hasKeys(): boolean;
  /**
   * Enter on real keys sends; with Shift it begins a new line, and in an unfinished word it ends that.
   * A phone's own key always begins a new line, as it says: there is no Shift for it.
   */
  isSendKey(event: { nativeEvent: { key: string } }): boolean;
}
