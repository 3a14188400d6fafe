import { getRecordingPermissionsAsync, requestRecordingPermissionsAsync } from 'expo-audio';
import { getCameraPermissionsAsync, requestCameraPermissionsAsync } from 'expo-image-picker';
import { getPermissionsAsync, requestPermissionsAsync } from 'expo-media-library';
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

const isAndroid = Platform.OS === 'android';

/**
 * An iPhone asks once, and then answers by itself. For what is not here it asks at the first use, or, as for
 * the album's picker, not at all.
 */
const ON_IPHONE: Partial<Record<PermissionName, Record<'check' | 'request', Ask>>> = {
  CAMERA: { check: getCameraPermissionsAsync, request: requestCameraPermissionsAsync },
  RECORD_AUDIO: { check: getRecordingPermissionsAsync, request: requestRecordingPermissionsAsync },
  // To add is all that is asked for.
  WRITE_EXTERNAL_STORAGE: {
    check: () => getPermissionsAsync(true),
    request: () => requestPermissionsAsync(true),
  },
};
type Ask = () => Promise<{ granted: boolean }>;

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
    if (!isAndroid) return (await ON_IPHONE[permission]?.check())?.granted ?? true;
    if (await PermissionsAndroid.check(systemName(permission))) return true;
    // Of a rough position more may be wanted; who has chosen photos would have to choose them anew.
    return LESSER[permission] === CHOSEN_PHOTOS && PermissionsAndroid.check(CHOSEN_PHOTOS);
  },
  openSettings: () => Linking.openSettings(),
  async request(permission, rationale) {
    if (isAndroid && rationale && (await wasRefused(permission))) await explain(rationale);
    return (await permissions.requestMultiple([permission]))[permission] ?? 'denied';
  },
  async requestMultiple(names) {
    if (!isAndroid) return askIphone(names);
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

async function askIphone(names: PermissionName[]): Promise<Record<string, PermissionResult>> {
  const answers: Record<string, PermissionResult> = {};
  for (const name of names) {
    const { granted } = (await ON_IPHONE[name]?.request()) ?? { granted: true };
    answers[name] = granted ? 'granted' : 'denied';
  }
  return answers;
}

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
