import JPush from 'jpush-react-native';
import { Platform } from 'react-native';
import type { PushSdk } from './push.types';

// The module has it, its types don't.
const { setChannelAndSound } = JPush as unknown as Pick<PushSdk, 'setChannelAndSound'>;

/** Each system knows some of them. */
const NOTHING = {
  gps: false,
  cell: false,
  wifi: false,
  ssid: false,
  bssid: false,
  mac: false,
  imei: false,
  imsi: false,
};

export const pushSdk: PushSdk = {
  init(options) {
    // Left to itself it learns all of these, and a push needs none.
    JPush.setCollectControl(NOTHING);
    JPush.init(options);
  },
  setBackgroundEnable: on => JPush.setBackgroundEnable(on),
  ...(Platform.OS === 'android' && { setChannelAndSound }),
  requestPermission: () => JPush.requestPermission(),
  getRegistrationID: callback => JPush.getRegistrationID(callback),
  addConnectEventListener: callback => JPush.addConnectEventListener(callback),
  addNotificationListener: callback => JPush.addNotificationListener(callback),
  addCustomMessageListener: callback => JPush.addCustomMessageListener(callback),
  removeListener: callback => JPush.removeListener(callback),
  updateTags: change => JPush.updateTags(change),
  addTags: change => JPush.addTags(change),
  deleteTag: change => JPush.deleteTag(change),
  deleteTags: change => JPush.deleteTags(change),
  clearAllNotifications: () => JPush.clearAllNotifications(),
  // Android answers 1, 0, or -1 where it can't tell.
  isNotificationEnabled: callback =>
    JPush.isNotificationEnabled(enabled => callback(Number(enabled) === 1)),
  stopPush() {
    // It keeps the app's own reminders too, and once stopped it takes none of them back.
    JPush.clearLocalNotifications();
    JPush.stopPush();
  },
  resumePush: () => JPush.resumePush(),
  getPushStatus: callback =>
    Platform.OS === 'android' ? JPush.getPushStatus(callback) : callback({}),
  setBadge: options => JPush.setBadge(options),
};
