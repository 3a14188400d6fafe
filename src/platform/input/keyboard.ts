import { AppState, codegenNativeCommands, Keyboard, Platform, TextInput } from 'react-native';
import type { KeyboardFeed } from './keyboard.types';

const [shown, hidden] =
  Platform.OS === 'ios'
    ? (['keyboardWillShow', 'keyboardWillHide'] as const)
    : (['keyboardDidShow', 'keyboardDidHide'] as const);

export const keyboard: KeyboardFeed = {
  onShown(listener) {
    const subscription = Keyboard.addListener(shown, event =>
      listener(event.endCoordinates.height),
    );
    return () => subscription.remove();
  },
  onHidden(listener) {
    const subscription = Keyboard.addListener(hidden, listener);
    return () => subscription.remove();
  },
  dismiss: () => Keyboard.dismiss(),
  aboveField: { keyboardDismissMode: 'on-drag', keyboardShouldPersistTaps: 'handled' },
  showSoon() {
    if (Platform.OS !== 'android') return;
    whenWindowHasFocus(() => {
      const field = TextInput.State.currentlyFocusedInput();
      // Its own `focus()` does nothing, since it has the focus already.
      if (field) fieldCommands.focus(field);
    });
  },
  afterCorrection(act) {
    if (Platform.OS === 'ios') setTimeout(act, LONGEST_CORRECTION);
    else act();
  },
  hasKeys: () => false,
  isSendKey: () => false,
};

/** Milliseconds. */
const LONGEST_CORRECTION = 30;

const fieldCommands = codegenNativeCommands<{ focus(field: unknown): void }>({
  supportedCommands: ['focus'],
});

/** Milliseconds. Between two dialogs the focus moves without a word. */
const LONGEST_MOVE = 300;

/**
 * Android shows the keyboard only to the window that has the focus. A dialog is a window of its own,
 * which gets the focus some moments after it has come, and gives it back some after it has gone.
 */
function whenWindowHasFocus(act: () => void): void {
  const finish = () => {
    clearTimeout(timer);
    for (const subscription of subscriptions) subscription.remove();
    act();
  };
  const timer = setTimeout(finish, LONGEST_MOVE);
  const subscriptions = (['focus', 'blur'] as const).map(moved =>
    AppState.addEventListener(moved, finish),
  );
}
