/** A browser schedules nothing. Where it may not notify either, the page says it. */

import { showAlert } from '../dialogs/alert.web';
import { arrive } from '../network/push.web';
import type { LocalNotifications } from './localNotifications.types';
import { timedNotifications } from './timedNotifications';

export const localNotifications: LocalNotifications = timedNotifications(notification => {
  if (!arrive(notification)) showAlert(notification.title, notification.content);
});
