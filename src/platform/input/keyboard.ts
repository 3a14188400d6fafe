import { Keyboard, Platform } from 'react-native';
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
  hasKeys: () => false,
  isSendKey: () => false,
};
