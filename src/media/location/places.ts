/** Places in words and in pictures. */
import { http } from '../../auth/http/http';
import { APP_CONFIG } from '../../core/config';
import { logWarn } from '../../core/log';
import { asText } from '../../core/read';
import { locationService } from '../../platform/privacy/location';
import type { Coordinates } from '../../platform/privacy/location.types';

export const coordinateText = ({ latitude, longitude }: Coordinates) =>
  `${latitude.toFixed(6)}, ${longitude.toFixed(6)}`;

/** Never fails: a place without a known address goes by its coordinates. */
export async function reverseGeocode(
  latitude: number,
  longitude: number,
  { asksMap = false } = {},
): Promise<string> {
  const place = { latitude, longitude };
  const address = await locationService
    .addressOf(place)
    .catch(error => logWarn('[geocoding] reverse geocode failed:', error));
  return address || (asksMap && (await addressOnMap(place))) || coordinateText(place);
}

/** Whoever draws the map knows its streets, also where the device doesn't. */
const addressOnMap = ({ latitude, longitude }: Coordinates) =>
  http
    .get(`${APP_CONFIG.map.url}/address`, {
      params: { location: `${longitude},${latitude}` },
      timeout: 5000,
    })
    .then(asText, () => undefined);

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
