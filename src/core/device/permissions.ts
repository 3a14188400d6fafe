/**
 * Permission requests, each preceded on Android by the app's own words on why it asks. Components
 * that make a system request of their own call `showPermissionPurpose` before it.
 */
import { showAlert } from '../../platform/screen/alert';
import { device } from '../../platform/system/device';
import { permissions as system } from '../../platform/system/permissions';
import type { PermissionName, Permissions } from '../../platform/system/permissions.types';

export const permissions: Permissions = {
  async request(permission, rationale) {
    await showPermissionPurpose([permission]);
    return system.request(permission, rationale);
  },
  async requestMultiple(names) {
    await showPermissionPurpose(names);
    return system.requestMultiple(names);
  },
};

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
