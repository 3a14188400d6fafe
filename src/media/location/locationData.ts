import { asFields, asNumber, asText } from '../../core/read';
import type { Coordinates } from '../../platform/privacy/location.types';

export interface LocationData extends Coordinates {
  address: string;
}

/** Undefined unless it names a place on earth. */
export function readLocationData(value: unknown): LocationData | undefined {
  const fields = asFields(value);
  const latitude = asNumber(fields.latitude) ?? Number.NaN;
  const longitude = asNumber(fields.longitude) ?? Number.NaN;
  if (!(Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180)) return undefined;
  return { latitude, longitude, address: asText(fields.address) ?? '位置' };
}
