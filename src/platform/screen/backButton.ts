import { BackHandler } from 'react-native';

/** The navigation library and the system's dialogs hear the phone's back button themselves. */
export const onBackPress =
  (_handler: () => boolean): (() => void) =>
  () => {};

/** Takes the phone's back button from the navigation library, until the returned function is called. */
export function takeOverBackPress(handler: () => void): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    handler();
    return true;
  });
  return () => subscription.remove();
}

/** The same for something that is open, which the button closes. */
export const onDismiss = takeOverBackPress;
