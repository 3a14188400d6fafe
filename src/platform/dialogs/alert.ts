import { Alert, AppState } from 'react-native';
import { queueAlerts } from './alertQueue';

/** Left to itself, Android replaces one alert with the next and presses no button of the first. */
export const showAlert = queueAlerts(({ title, message, buttons, cancel }, onClosed) =>
  whenInFront(() =>
    Alert.alert(
      title,
      message,
      buttons.map(button => ({ ...button, onPress: () => onClosed(button) })),
      { cancelable: cancel !== undefined, onDismiss: () => onClosed(cancel) },
    ),
  ),
);

/** Without a window Android drops an alert and tells nobody: all later ones would wait behind it. */
function whenInFront(show: () => void): void {
  if (AppState.currentState !== 'background') {
    show();
    return;
  }
  const subscription = AppState.addEventListener('change', () => {
    subscription.remove();
    whenInFront(show);
  });
}
