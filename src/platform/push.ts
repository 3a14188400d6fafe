import JPush from 'jpush-react-native';
import { Platform } from 'react-native';
import type { PushSdk } from './types';

// The module has it, its types don't.
const { setChannelAndSound } = JPush as unknown as Pick<PushSdk, 'setChannelAndSound'>;

export const pushSdk: PushSdk = {
  init: options => JPush.init(options),
  setBackgroundEnable: on => JPush.setBackgroundEnable(on),
  ...(Platform.OS === 'android' && { setChannelAndSound }),
  requestPermission: () => JPush.requestPermission(),
  getRegistrationID: callback => JPush.getRegistrationID(callback),
  addConnectEventListener: callback => JPush.addConnectEventListener(callback),
  addNotificationListener: callback => JPush.addNotificationListener(callback),
  addCustomMessageListener: callback => JPush.addCustomMessageListener(callback),
  removeListener: callback => JPush.removeListener(callback),
  updateTags: options => JPush.updateTags(options),
  addTags: options => JPush.addTags(options),
  deleteTag: options => JPush.deleteTag(options),
  deleteTags: options => JPush.deleteTags(options),
  isNotificationEnabled: callback => JPush.isNotificationEnabled(callback),
  setBadge: options => JPush.setBadge(options),
  clearAllNotifications: () => JPush.clearAllNotifications(),
  stopPush: () => JPush.stopPush(),
  resumePush: () => JPush.resumePush(),
  getPushStatus: callback => JPush.getPushStatus(callback),
};
