export interface PushNotificationEvent {
  messageID: string;
  title?: string;
  content?: string;
  extras?: Record<string, string>;
  /** "notificationArrived" or "notificationDismissed", else a tap. */
  notificationEventType?: string;
}

/** `sequence` tells the vendor's answers apart. */
interface TagChange {
  sequence: number;
  tags: string[];
}

/** The push vendor's calls that the app uses. */
export interface PushSdk {
  /** Throws when it can't start. */
  init(options: { appKey: string; channel: string; production: boolean }): void;
  setBackgroundEnable(on: boolean): void;
  setChannelAndSound?(options: { channel: string; channelId: string }): void;
  requestPermission(): void;
  getRegistrationID(callback: (result: { registerID?: string }) => void): void;
  addConnectEventListener(callback: (event: { connectEnable: boolean }) => void): void;
  addNotificationListener(callback: (event: PushNotificationEvent) => void): void;
  /** Messages for the app itself, which show no notification. */
  addCustomMessageListener(callback: (event: PushNotificationEvent) => void): void;
  removeListener(callback: (event: never) => void): void;
  /** A push can be addressed to all devices with a tag. */
  updateTags(change: TagChange): void;
  addTags(change: TagChange): void;
  deleteTag(change: TagChange): void;
  /** All of them. */
  deleteTags(change: Omit<TagChange, 'tags'>): void;
  /** An iPhone can't do that. */
  clearAllNotifications(): void;
  isNotificationEnabled(callback: (enabled: boolean) => void): void;
  /** No notification shows until `resumePush`, also after a restart. An iPhone can't do that. */
  stopPush(): void;
  resumePush(): void;
  getPushStatus(callback: (status: { isStopped?: boolean }) => void): void;
  setBadge(options: { badge: number; appBadge: number }): void;
}
