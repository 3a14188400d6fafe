import { environment } from '../system/environment.web';
import type { LocationService } from './location.types';
import { PermissionRefusedError } from './permissions.types';
import { permissions } from './permissions.web';

export const locationService: LocationService = {
  current: ({ timeout, maxAge }) =>
    new Promise((resolve, reject) => {
      navigator.geolocation.getCurrentPosition(
        ({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }),
        ({ code, message, PERMISSION_DENIED }) =>
          reject(code === PERMISSION_DENIED ? new PermissionRefusedError() : new Error(message)),
        { enableHighAccuracy: true, timeout, maximumAge: maxAge },
      );
    }),

  switchOn: async () => true,

  isAllowed: () => permissions.check('ACCESS_FINE_LOCATION'),

  // No browser tells.
  isRough: async () => false,

  // A browser has no geocoder: whoever draws the map knows its streets.
  async addressOf({ latitude, longitude }) {
    const reply = await fetch(`${environment.mapUrl}/address?location=${longitude},${latitude}`, {
      signal: AbortSignal.timeout(5000),
    });
    return reply.ok ? reply.text() : null;
  },
};
