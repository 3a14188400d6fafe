/**
 * Permission requests, each preceded on Android by the app's own words on why it asks. Components
 * that make a system request of their own call `showPermissionPurpose` before it.
 */

import { showAlert } from '../../platform/dialogs/alert';
import { permissions as system } from '../../platform/privacy/permissions';
import type { PermissionName, Permissions } from '../../platform/privacy/permissions.types';
import { device } from '../../platform/system/device';
import { logWarn } from '../log';

export const permissions: Permissions = {
  ...system,
  async request(permission, rationale) {
    if (await system.check(permission)) return 'granted';
    await showPermissionPurpose([permission]);
    return system.request(permission, rationale);
  },
  async requestMultiple(names) {
    const areGranted = await Promise.all(names.map(name => system.check(name)));
    const missing = names.filter((_, index) => !areGranted[index]);
    const granted = Object.fromEntries(names.map(name => [name, 'granted' as const]));
    if (missing.length === 0) return granted;
    await showPermissionPurpose(missing);
    return { ...granted, ...(await system.requestMultiple(missing)) };
  },
};

/** The words for a refusal: what can't be done ("无法录音"), and for want of what ("麦克风"). */
export interface RefusalWords {
  title: string;
  ability: string;
}

/** Whether all of them are granted. If not, the person has been told how to change that. */
export async function requirePermission(
  names: PermissionName[],
  words: RefusalWords,
): Promise<boolean> {
  const answers = await permissions.requestMultiple(names);
  const areGranted = names.every(name => answers[name] === 'granted');
  if (!areGranted) showPermissionRefused(words);
  return areGranted;
}

export function showPermissionRefused({ title, ability }: RefusalWords): void {
  const { openSettings } = system;
  if (!openSettings) {
    showAlert(title, `请在浏览器的网站设置中允许使用${ability}。`);
    return;
  }
  showAlert(title, `请在系统设置中允许应用使用${ability}。`, [
    { text: '取消', style: 'cancel' },
    {
      text: '去设置',
      onPress: () => openSettings().catch(error => logWarn('[Permissions] no settings:', error)),
    },
  ]);
}

/** Resolves when the person has read it; whatever they think of it, the system's question follows. */
export function showPermissionPurpose(names: readonly PermissionName[]): Promise<void> {
  if (device.os !== 'android') return Promise.resolve();
  const purposes = [...new Set(names.map(name => PURPOSES[name]))];
  return new Promise(resolve => {
    showAlert('权限使用说明', purposes.join('\n'), [{ text: '知道了', onPress: resolve }]);
  });
}

const ALBUM = '相册：用于选择、发送和保存图片与视频。';

const PURPOSES: Record<PermissionName, string> = {
  CAMERA: '相机：用于拍摄照片和视频、扫描二维码以及视频通话。',
  RECORD_AUDIO: '麦克风：用于发送语音消息和音视频通话。',
  READ_CONTACTS: '通讯录：用于查找已在使用澄语的联系人。',
  ACCESS_FINE_LOCATION: '位置：用于发送位置和考勤打卡。',
  READ_MEDIA_IMAGES: ALBUM,
  READ_MEDIA_VIDEO: ALBUM,
  READ_EXTERNAL_STORAGE: ALBUM,
  WRITE_EXTERNAL_STORAGE: ALBUM,
  POST_NOTIFICATIONS: '通知：用于在应用之外提醒您收到的新消息。',
};
