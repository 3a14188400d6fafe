import type { PermissionName, PermissionResult, Permissions } from './permissions.types';

export const permissions: Permissions = {
  request: permission => ask(permission),
  async requestMultiple(names) {
    const answers: Record<string, PermissionResult> = {};
    for (const name of names) answers[name] = await ask(name);
    return answers;
  },
};

async function ask(permission: PermissionName): Promise<PermissionResult> {
  switch (permission) {
    case 'CAMERA':
      return media({ video: true });
    case 'RECORD_AUDIO':
      return media({ audio: true });
    case 'ACCESS_FINE_LOCATION':
      return new Promise(resolve => {
        navigator.geolocation.getCurrentPosition(
          () => resolve('granted'),
          error => resolve(error.code === error.PERMISSION_DENIED ? 'denied' : 'granted'),
        );
      });
    case 'POST_NOTIFICATIONS':
      return (await globalThis.Notification?.requestPermission()) === 'granted'
        ? 'granted'
        : 'denied';
    case 'READ_CONTACTS':
      return 'denied'; // a browser has no address book
    default:
      return 'granted'; // the browser's own file dialogs need none
  }
}

async function media(constraints: MediaStreamConstraints): Promise<PermissionResult> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia(constraints);
    for (const track of stream.getTracks()) track.stop();
    return 'granted';
  } catch {
    return 'denied';
  }
}
