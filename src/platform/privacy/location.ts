import { Location, LocationAccuracy, LocationProfile } from 'expo-location/next';
import { Platform } from 'react-native';
import type { LocationService } from './location.types';
import { PermissionRefusedError } from './permissions.types';

export const locationService: LocationService = {
  async current({ timeout, maxAge }) {
    const { granted } = await Location.requestForegroundPermissions();
    if (!granted) throw new PermissionRefusedError();
    const fix = await Location.getPosition({
      timeout: timeout / 1000,
      maxCachedAge: maxAge / 1000,
      // Any other is content with a city block on Android.
      profile: LocationProfile.OTHER_NAVIGATION,
    });
    // When its time is up, the module hands out the last fix, however old.
    if (!fix || Date.now() - fix.timestamp > maxAge + timeout) throw new Error('No position');
    return fix.coordinates;
  },

  async isRough() {
    return (await Location.getForegroundPermissions()).accuracy === LocationAccuracy.REDUCED;
  },

  async addressOf(place) {
    // Android's geocoder needs services that phones in mainland China don't have.
    if (Platform.OS !== 'ios') return null;
    const [address] = await Location.reverseGeocode(place);
    return address?.formattedAddress || address?.name || null;
  },
};
