/** What registration and SMS requests tell of this device. Nothing here fails: what is unknown is empty. */
import { logWarn } from '../../core/log';
import { device } from '../../platform/system/device';

export const getDeviceId = () => read('getUniqueId', () => device.uniqueId());

export async function getDeviceInfo() {
  const macAddress = await read('getMacAddress', () => device.macAddress());
  const deviceId = await getDeviceId();
  return { macAddress, deviceId, device: await resolveDevice() };
}

/** The brand, else the name of the system. */
export async function resolveDevice(): Promise<string> {
  const brand = await read('getBrand', () => device.brand());
  return brand && brand !== 'unknown' ? brand : read('getSystemName', () => device.systemName());
}

async function read(name: string, ask: () => string | Promise<string>): Promise<string> {
  try {
    return (await ask()) || '';
  } catch (error) {
    logWarn(`[deviceInfo] ${name} failed:`, error);
    return '';
  }
}
