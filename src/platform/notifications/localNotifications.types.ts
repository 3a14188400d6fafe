export interface LocalNotification {
  /** Android takes only a whole number's digits. */
  messageID: string;
  title: string;
  content: string;
  /** When it shows: epoch milliseconds as decimal text. */
  broadcastTime: string;
  extras: Record<string, string>;
}

/** Notifications that the device shows later, by itself. */
export interface LocalNotifications {
  /** False where they come only as long as the app runs. */
  outlastApp: boolean;
  /** In place of one with the same id. */
  add(notification: LocalNotification): void;
  remove(messageID: string): void;
}
