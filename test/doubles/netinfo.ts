/** The Wi-Fi that the phone is on: none, until a test says otherwise. */
import { NativeModules } from 'react-native';

export const connection = { details: {} };

NativeModules.RNCNetInfo.getCurrentState = async () => connection;
