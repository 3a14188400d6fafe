import type { EnvironmentSettings } from '../../src/platform/system/environment.types';
import { localSettings } from '../../src/platform/system/localService';
import { OFFICE } from '../attendance/office';

/** What a browser needs to know of this service, seen from the address under which it was called. */
export function settingsFor(
  host: string,
  imPort: number,
  overrides: Partial<EnvironmentSettings>,
): EnvironmentSettings {
  return {
    ...localSettings(host, imPort),
    pushAppKey: 'local',
    simulatedWifi: OFFICE.wifi,
    simulatedPosition: OFFICE.position,
    ...overrides,
  };
}
