import JPush from 'jpush-react-native';
import { showAlert } from '../dialogs/alert';
import { environment } from '../system/environment';
import type { LocalNotifications } from './localNotifications.types';
import { timedNotifications } from './timedNotifications';

/** They are the push library's, which a build without a key never starts. */
export const localNotifications: LocalNotifications = environment.pushAppKey
  ? {
      outlastApp: true,
      add: notification => JPush.addLocalNotification(notification),
      remove: messageID => JPush.removeLocalNotification({ messageID }),
    }
  : timedNotifications(({ title, content }) => showAlert(title, content));
