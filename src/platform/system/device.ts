import { getAndroidId, getIosIdForVendorAsync, nativeApplicationVersion } from 'expo-application';
import { brand, osName, osVersion } from 'expo-device';
import { Platform } from 'react-native';
import type { Device } from './device.types';

export const device: Device = {
  os: Platform.OS === 'ios' ? 'ios' : 'android',
  androidApiLevel: Platform.OS === 'android' ? Platform.Version : 0,
  osVersion: () => osVersion ?? '',
  appVersion: () => nativeApplicationVersion ?? '',
  uniqueId: async () =>
    Platform.OS === 'ios' ? ((await getIosIdForVendorAsync()) ?? '') : getAndroidId(),
  // Both systems stopped telling it to apps.
  macAddress: () => Promise.reject(new Error('not available')),
  brand: () => brand ?? '',
  systemName: () => osName ?? '',
};
