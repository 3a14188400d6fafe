/** Where the phone is, as far as it can tell and may. */
import { permissions } from '../../core/device/permissions';
import { logWarn } from '../../core/log';
import { reverseGeocode } from '../../media/location/places';
import { wifi } from '../../platform/network/wifi';
import { locationService } from '../../platform/privacy/location';
import { PermissionRefusedError } from '../../platform/privacy/permissions.types';
import { device } from '../../platform/system/device';
import { environment } from '../../platform/system/environment';
import type { DeviceClockInfo } from '../records';

/** Never fails: what can't be learned is left out, and the server judges the rest. */
export async function getDeviceClockInfo(): Promise<DeviceClockInfo> {
  const isAllowed = device.os !== 'android' || (await ensureFineLocationPermission());
  const place = isAllowed ? await getLocationInfo() : {};
  // Only now: an iPhone asks for the permission along with the position.
  const network = isAllowed || !wifi.needsLocationPermission ? await getWifiInfo() : {};
  return { ...place, ...network };
}

/** Why the office may seem far away. Empty when the position was exact, or none was asked for. */
export async function describeRoughness({ lat }: DeviceClockInfo): Promise<string> {
  const isRough = lat !== undefined && (await locationService.isRough().catch(() => false));
  return isRough ? '系统只提供了大致位置，结果可能有误。请在系统设置中允许使用精确位置。' : '';
}

/** Nobody should take a browser's stand-ins for what a phone has measured. */
export function describeSimulation(): string | undefined {
  const { simulatedWifi, simulatedPosition } = environment;
  const notes = [
    simulatedWifi && `模拟 WiFi：${simulatedWifi.ssid}`,
    simulatedPosition && '浏览器定位不到时使用模拟位置',
  ];
  return notes.filter(Boolean).join('\n') || undefined;
}

const ensureFineLocationPermission = () =>
  permissions.request('ACCESS_FINE_LOCATION').then(
    answer => answer === 'granted',
    () => false,
  );

async function getLocationInfo(): Promise<DeviceClockInfo> {
  const position = await locationService
    .current({ timeout: 10_000, maxAge: 60_000 })
    .catch(error => {
      logWarn('[Attendance] No position:', error);
      return error instanceof PermissionRefusedError ? undefined : environment.simulatedPosition;
    });
  if (!position) return {};
  const { latitude: lat, longitude: lng } = position;
  return { lat, lng, address: await reverseGeocode(lat, lng) };
}

async function getWifiInfo(): Promise<DeviceClockInfo> {
  const { ssid, bssid } = (await wifi.current().catch(() => null)) ?? {};
  return { ...(ssid && { wifiSsid: ssid }), ...(bssid && { wifiMac: bssid }) };
}
