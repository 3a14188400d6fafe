/** Places in words and in pictures. */
import { APP_CONFIG } from '../../core/config';
import { logWarn } from '../../core/log';
import { locationService } from '../../platform/privacy/location';
import type { Coordinates } from '../../platform/privacy/location.types';

export const coordinateText = ({ latitude, longitude }: Coordinates) =>
  `${latitude.toFixed(6)}, ${longitude.toFixed(6)}`;

/** Never fails: a place without a known address goes by its coordinates. */
export async function reverseGeocode(latitude: number, longitude: number): Promise<string> {
  const place = { latitude, longitude };
  const address = await locationService
    .addressOf(place)
    .catch(error => logWarn('[geocoding] reverse geocode failed:', error));
  return address || coordinateText(place);
}

export function getStaticMapUrl(
  latitude: number,
  longitude: number,
  options: { width?: number; height?: number; zoom?: number } = {},
): string {
  const { url, staticMapProvider, staticMapZoom, staticMapKey: key } = APP_CONFIG.map;
  const [width, height] = [options.width || 200, options.height || 200];
  const zoom = options.zoom || staticMapZoom;
  if (staticMapProvider === 'google') {
    const at = `${latitude},${longitude}`;
    return `${url}/maps/api/staticmap?center=${at}&zoom=${zoom}&size=${width}x${height}&markers=color:red%7C${at}&key=${key}`;
  }
  const at = `${longitude},${latitude}`;
  return `${url}/v3/staticmap?location=${at}&zoom=${zoom}&size=${width}*${height}&markers=mid,0xFF0000,A:${at}&key=${key}`;
}
