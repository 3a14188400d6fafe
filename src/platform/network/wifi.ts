import { Platform, type TurboModule, TurboModuleRegistry } from 'react-native';
import type { Wifi } from './wifi.types';

/**
 * The compiled half of `@react-native-community/netinfo`. Its other half would listen from then on,
 * for which Android reads the network's name again with every change of network.
 */
interface NetworkInfo extends TurboModule {
  configure(options: { shouldFetchWiFiSSID: boolean }): void;
  getCurrentState(of: 'wifi'): Promise<{ details: Network | null }>;
}

interface Network {
  ssid?: string | null;
  bssid?: string | null;
}

/** What Android says in place of what it keeps to itself. */
const WITHHELD = ['', '<unknown ssid>', '02:00:00:00:00:00'];

export const wifi: Wifi = {
  needsLocationPermission: true,
  async current() {
    const library = TurboModuleRegistry.getEnforcing<NetworkInfo>('RNCNetInfo');
    if (Platform.OS === 'ios') library.configure({ shouldFetchWiFiSSID: true });
    const { details } = await library.getCurrentState('wifi');
    const ssid = told(details?.ssid);
    // An iPhone says "a" for "0a", and servers compare the texts.
    const bssid = told(details?.bssid)?.replace(/\b[\da-f]\b/gi, '0$&');
    return ssid || bssid ? { ssid, bssid } : null;
  },
};

const told = (text: string | null | undefined) =>
  text && !WITHHELD.includes(text) ? text : undefined;
