import {
  Linking,
  type Permission,
  PermissionsAndroid,
  Platform,
  type TurboModule,
  TurboModuleRegistry,
} from 'react-native';
import { showAlert } from '../dialogs/alert';
import type { PermissionName, PermissionResult, Permissions, Rationale } from './permissions.types';

/** iOS asks by itself at the first use of a camera, a microphone and so on. */
const asks = Platform.OS === 'android';

const systemName = (name: PermissionName) => `android.permission.${name}` as const;

const CHOSEN_PHOTOS = 'android.permission.READ_MEDIA_VISUAL_USER_SELECTED';

/**
 * What the person may grant instead, which is enough. Android wants to be asked for both at once,
 * and may ignore a question for the exact position alone.
 */
const LESSER: Partial<Record<PermissionName, Permission>> = {
  ACCESS_FINE_LOCATION: 'android.permission.ACCESS_COARSE_LOCATION',
  READ_MEDIA_IMAGES: CHOSEN_PHOTOS,
  READ_MEDIA_VIDEO: CHOSEN_PHOTOS,
};

export const permissions: Permissions = {
  async check(permission) {
    if (!asks || (await PermissionsAndroid.check(systemName(permission)))) return true;
    // Of a rough position more may be wanted; who has chosen photos would have to choose them anew.
    return LESSER[permission] === CHOSEN_PHOTOS && PermissionsAndroid.check(CHOSEN_PHOTOS);
  },
  openSettings: () => Linking.openSettings(),
  async request(permission, rationale) {
    if (asks && rationale && (await wasRefused(permission))) await explain(rationale);
    return (await permissions.requestMultiple([permission]))[permission] ?? 'denied';
  },
  async requestMultiple(names) {
    if (!asks) return Object.fromEntries(names.map(name => [name, 'granted' as const]));
    const asked = names.flatMap(name => [systemName(name), LESSER[name] ?? []].flat());
    const answers: Record<string, PermissionResult> = await PermissionsAndroid.requestMultiple([
      ...new Set(asked),
    ]);
    const answerFor = (name: PermissionName) =>
      answers[LESSER[name] ?? ''] === 'granted'
        ? 'granted'
        : (answers[systemName(name)] ?? 'denied');
    return Object.fromEntries(names.map(name => [name, answerFor(name)]));
  },
};

interface System extends TurboModule {
  shouldShowRequestPermissionRationale(permission: string): Promise<boolean>;
}

const wasRefused = (permission: PermissionName) =>
  TurboModuleRegistry.getEnforcing<System>(
    'PermissionsAndroid',
  ).shouldShowRequestPermissionRationale(systemName(permission));

/** Whatever they answer, the system's own question follows. */
const explain = ({ title, message }: Rationale) =>
  new Promise<void>(resolve => {
    showAlert(title, message, [
      { text: '拒绝', style: 'cancel', onPress: resolve },
      { text: '允许', onPress: resolve },
    ]);
  });
