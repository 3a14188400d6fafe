import {
  AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY,
  deleteItemAsync,
  getItemAsync,
  setItemAsync,
} from 'expo-secure-store';
import type { SecureStore } from './secureStore.types';

const options = { keychainAccessible: AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY };

export const secureStore: SecureStore = {
  async get(service) {
    const stored = await getItemAsync(service, options);
    return stored === null ? null : JSON.parse(stored);
  },
  set: (service, account, secret) =>
    setItemAsync(service, JSON.stringify({ account, secret }), options),
  delete: service => deleteItemAsync(service, options),
};
