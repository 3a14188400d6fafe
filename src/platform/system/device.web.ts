import type { Device } from './device.types';

const ID = 'device-unique-id';

/** A browser plays an Android phone: the product differs between Android and iOS only. */
export const device: Device = {
  os: 'android',
  androidApiLevel: 34,
  osVersion: () => '14',
  appVersion: () => '2.0.0',
  async uniqueId() {
    const known = localStorage.getItem(ID);
    if (known) return known;
    const id = crypto.randomUUID();
    localStorage.setItem(ID, id);
    return id;
  },
  macAddress: () => Promise.reject(new Error('not available')),
  brand: () => 'Browser',
  systemName: () => 'Android',
};
