import type { KeyValueStore } from './keyValue.types';

export const keyValue: KeyValueStore = {
  getItem: async key => localStorage.getItem(key),
  setItem: async (key, value) => localStorage.setItem(key, value),
  removeItem: async key => localStorage.removeItem(key),
  clear: async () => localStorage.clear(),
  getAllKeys: async () => Object.keys(localStorage),
};
