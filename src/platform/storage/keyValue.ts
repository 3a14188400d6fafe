import AsyncStorage from '@react-native-async-storage/async-storage';
import { Platform } from 'react-native';
import type { KeyValueStore } from './keyValue.types';
import { keyValueTable } from './keyValueTable';

const asyncStorage: KeyValueStore = {
  getItem: key => AsyncStorage.getItem(key),
  setItem: (key, value) => AsyncStorage.setItem(key, value),
  removeItem: key => AsyncStorage.removeItem(key),
  clear: () => AsyncStorage.clear(),
  getAllKeys: async () => [...(await AsyncStorage.getAllKeys())],
};

/** On Android the library takes 6 MB in all, and never gives back a value above 2 MB. */
export const keyValue = Platform.OS === 'android' ? keyValueTable : asyncStorage;
