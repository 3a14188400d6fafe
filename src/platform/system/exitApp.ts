import { BackHandler } from 'react-native';

/** Android only: an iOS app can't leave by itself. */
export const exitApp = (): void => BackHandler.exitApp();
