import type { PermissionName, PermissionResult, Permissions } from './permissions.types';

export const permissions: Permissions = {
  async check(permission) {
    const name = BROWSER_NAMES[permission];
    if (!name) return (await ask(permission)) === 'granted';
    // A browser that doesn't know the name asks when the time comes.
    const status = await navigator.permissions.query({ name }).catch(() => null);
    return status?.state === 'granted';
  },
  request: permission => ask(permission),
  async requestMultiple(names) {
    const answers: Record<string, PermissionResult> = {};
    for (const name of names) answers[name] = await ask(name);
    return answers;
  },
};

/** What a browser asks the person for. */
const BROWSER_NAMES: Partial<Record<PermissionName, PermissionDescriptor['name']>> = {
  CAMERA: 'camera',
  RECORD_AUDIO: 'microphone',
  ACCESS_FINE_LOCATION: 'geolocation',
  POST_NOTIFICATIONS: 'notifications',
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
          // It counts from the answer on. Without it a browser that finds no position never says so.
          { timeout: 3000 },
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
