/** The push vendor's module on a phone that no push reaches. */
const nothing = () => {};

export default {
  setCollectControl: nothing,
  init: nothing,
  setBackgroundEnable: nothing,
  setChannelAndSound: nothing,
  requestPermission: nothing,
  getRegistrationID: (callback: (result: { registerID: string }) => void) =>
    callback({ registerID: 'registration-1' }),
  addConnectEventListener: nothing,
  addNotificationListener: nothing,
  addCustomMessageListener: nothing,
  clearAllNotifications: nothing,
  clearLocalNotifications: nothing,
  stopPush: nothing,
  resumePush: nothing,
  setBadge: nothing,
  addLocalNotification: nothing,
  removeLocalNotification: nothing,
};
