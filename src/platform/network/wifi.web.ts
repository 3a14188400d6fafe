/** A browser knows nothing of Wi-Fi: the service that serves the page may name one to stand in. */
import { environment } from '../system/environment.web';
import type { Wifi } from './wifi.types';

export const wifi: Wifi = {
  needsLocationPermission: false,
  current: async () => environment.simulatedWifi ?? null,
};
