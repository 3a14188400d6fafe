import { Location, LocationAccuracy, LocationProfile, type Position } from 'expo-location/next';
import { Platform } from 'react-native';
import type { LocationService } from './location.types';
import { PermissionRefusedError } from './permissions.types';

/** Metres. */
const CITY_BLOCK = 100;

/** Milliseconds. The system promises no limit, and a company's network may bar Apple's servers. */
const GEOCODER_PATIENCE = 5000;

/**
 * On Android `permissions` has asked already. A second question would follow at once for whoever has just
 * granted a rough position.
 */
const permission = () =>
  Platform.OS === 'android'
    ? Location.getForegroundPermissions()
    : Location.requestForegroundPermissions();

export const locationService: LocationService = {
  async current({ timeout, maxAge }) {
    const { granted, accuracy } = await permission();
    if (!granted) throw new PermissionRefusedError();
    const end = Date.now() + timeout;
    const fix = await Location.getPosition({
      timeout: timeout / 1000,
      maxCachedAge: maxAge / 1000,
      // Any other is content with a city block on Android.
      profile: LocationProfile.OTHER_NAVIGATION,
    });
    if (!fix) throw new Error('No position');
    // When its time is up, the module hands out the last fix, however old. Satellites tell their own time:
    // where the phone's clock is fast, theirs all look old, and only one that follows is known to be new.
    const isOld = Date.now() - fix.timestamp > maxAge + timeout;
    if (!isOld && (isExact(fix) || accuracy === LocationAccuracy.REDUCED)) return fix.coordinates;
    const first = isOld ? { ...fix, horizontalAccuracy: Number.POSITIVE_INFINITY } : fix;
    const best = await refine(first, end - Date.now());
    if (isOld && best === first) throw new Error('No position');
    return best.coordinates;
  },

  switchOn: async () => Platform.OS !== 'android' || Location.enableLocationServices(),

  isAllowed: async () => (await Location.getForegroundPermissions()).granted,

  async isRough() {
    return (await Location.getForegroundPermissions()).accuracy === LocationAccuracy.REDUCED;
  },

  async addressOf(place) {
    // Android's geocoder needs services that phones in mainland China don't have.
    if (Platform.OS !== 'ios') return null;
    const [address] = await Promise.race([
      Location.reverseGeocode(place),
      new Promise<[]>(resolve => setTimeout(resolve, GEOCODER_PATIENCE, [])),
    ]);
    return address?.formattedAddress || address?.name || null;
  },
};

const radiusOf = ({ horizontalAccuracy }: Position) => horizontalAccuracy ?? 0;
const isExact = (fix: Position) => radiusOf(fix) <= CITY_BLOCK;

/** The first can be the mobile network's, streets away. Resolves to the best fix in that time (ms). */
function refine(first: Position, time: number): Promise<Position> {
  return new Promise(resolve => {
    let best = first;
    const watch = Location.watchPosition({
      profile: LocationProfile.OTHER_NAVIGATION,
      onPosition(fix) {
        if (fix.timestamp > first.timestamp && radiusOf(fix) < radiusOf(best)) best = fix;
        if (isExact(best)) stop();
      },
    });
    const timer = setTimeout(stop, time);
    function stop() {
      clearTimeout(timer);
      watch.dispose();
      resolve(best);
    }
  });
}
