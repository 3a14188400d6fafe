import JPush from 'jpush-react-native';
import { Platform } from 'react-native';
import { showAlert } from '../dialogs/alert';
import { environment } from '../system/environment';
import type { LocalNotifications } from './localNotifications.types';
import { timedNotifications } from './timedNotifications';

/** Milliseconds, in the year 2100. */
const NEVER = '4102444800000';

/** They are the push library's, which a build without a key never starts. */
export const localNotifications: LocalNotifications = environment.pushAppKey
  ? {
      outlastApp: true,
      add: notification => JPush.addLocalNotification(notification),
      remove(messageID) {
        JPush.removeLocalNotification({ messageID });
        if (Platform.OS !== 'ios') return;
        // There the library takes away only what has been shown. One that is yet to come gives way to
        // another of its name that never comes; it has words because an iPhone refuses one without.
        const substitute = { title: '提醒已取消', content: '', extras: {}, broadcastTime: NEVER };
        JPush.addLocalNotification({ messageID, ...substitute });
      },
    }
  : timedNotifications(({ title, content }) => showAlert(title, content));
