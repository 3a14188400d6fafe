import { localNotifications } from './localNotifications';
import type { LocalNotification } from './localNotifications.types';

/** An iPhone's: the library removes only those that have been shown. */
const mockPending = new Map<string, LocalNotification>();
jest.mock('jpush-react-native', () => ({
  addLocalNotification: (added: LocalNotification) => mockPending.set(added.messageID, added),
  removeLocalNotification() {},
}));
jest.mock('../system/environment', () => ({ environment: { pushAppKey: 'the-key' } }));

test('a reminder that was switched off does not ring', () => {
  const reminder = { messageID: 'a', title: '上班打卡提醒', content: '', extras: {} };
  localNotifications.add({ ...reminder, broadcastTime: String(Date.now() + 60_000) });
  localNotifications.remove('a');
  const ringing = [...mockPending.values()].filter(({ title, content }) => title || content);
  expect(ringing).toEqual([]);
});
