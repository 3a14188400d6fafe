import type { Routes } from '../../core/navigation/routes';
import { type LocationData, readLocationData } from './locationData';

interface Params {
  /** Hands `locationData` back to the chat room. */
  LocationPicker: undefined;
  LocationDetail: LocationData;
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const locationRoutes: Routes<keyof Params> = {
  LocationPicker: {
    title: '发送位置',
    load: async () => (await import('./LocationPickerScreen')).LocationPickerScreen,
  },
  LocationDetail: {
    title: '位置详情',
    read: given => readLocationData(given) ?? null,
    load: async () => (await import('./LocationDetailScreen')).LocationDetailScreen,
  },
};
