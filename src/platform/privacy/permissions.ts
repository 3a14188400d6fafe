import { Linking, PermissionsAndroid, Platform } from 'react-native';
import type { PermissionName, PermissionResult, Permissions } from './permissions.types';

/** iOS asks by itself at the first use of a camera, a microphone and so on. */
const asks = Platform.OS === 'android';

export const permissions: Permissions = {
  check: async permission => !asks || PermissionsAndroid.check(systemName(permission)),
  openSettings: () => Linking.openSettings(),
  async request(permission, rationale) {
    if (!asks) return 'granted';
    const dialog = rationale && { ...rationale, buttonPositive: '允许', buttonNegative: '拒绝' };
    return PermissionsAndroid.request(systemName(permission), dialog);
  },
  async requestMultiple(names) {
    if (!asks) return Object.fromEntries(names.map(name => [name, 'granted' as const]));
    const answers: Record<string, PermissionResult> = await PermissionsAndroid.requestMultiple(
      names.map(systemName),
    );
    return Object.fromEntries(names.map(name => [name, answers[systemName(name)] ?? 'denied']));
  },
};

const systemName = (name: PermissionName) => `android.permission.${name}` as const;
