import NetInfo, { NetInfoStateType } from '@react-native-community/netinfo';
import type { Wifi } from './wifi.types';

// Left to itself, the library probes a foreign address to learn whether the internet answers.
NetInfo.configure({ shouldFetchWiFiSSID: true, reachabilityShouldRun: () => false });

/** What Android says in place of what it keeps to itself. */
const WITHHELD = ['', '<unknown ssid>', '02:00:00:00:00:00'];

export const wifi: Wifi = {
  needsLocationPermission: true,
  async current() {
    const state = await NetInfo.refresh();
    if (state.type !== NetInfoStateType.wifi) return null;
    return { ssid: told(state.details.ssid), bssid: told(state.details.bssid) };
  },
};

const told = (text: string | null) => (text === null || WITHHELD.includes(text) ? undefined : text);
