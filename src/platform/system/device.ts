import { getAndroidId, getIosIdForVendorAsync, nativeApplicationVersion } from 'expo-application';
import { Platform } from 'react-native';
import type { Device } from './device.types';

/** What React Native knows anyway. A library for it would read the name that the owner gave the phone. */
const system =
  Platform.OS === 'ios'
    ? {
        name: Platform.constants.systemName,
        version: Platform.constants.osVersion,
        brand: 'Apple',
      }
    : Platform.OS === 'android'
      ? { name: 'Android', version: Platform.constants.Release, brand: Platform.constants.Brand }
      : undefined;

export const device: Device = {
  os: Platform.OS === 'ios' ? 'ios' : 'android',
  androidApiLevel: Platform.OS === 'android' ? Platform.Version : 0,
  osVersion: () => system?.version ?? '',
  appVersion: () => nativeApplicationVersion ?? '',
  uniqueId: async () =>
    Platform.OS === 'ios' ? ((await getIosIdForVendorAsync()) ?? '') : getAndroidId(),
  // Both systems stopped telling it to apps.
  macAddress: () => Promise.reject(new Error('not available')),
  brand: () => system?.brand ?? '',
  systemName: () => system?.name ?? '',
};
