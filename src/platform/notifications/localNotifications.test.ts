import { localNotifications } from './localNotifications';
import type { LocalNotification } from './localNotifications.types';

/** An iPhone's: it takes none without words, and the library removes only those that have been shown. */
const mockPending = new Map<string, LocalNotification>();
jest.mock('jpush-react-native', () => ({
  addLocalNotification(added: LocalNotification) {
    if (added.title || added.content) mockPending.set(added.messageID, added);
  },
  removeLocalNotification() {},
}));
jest.mock('../system/environment', () => ({ environment: { pushAppKey: 'the-key' } }));

test('a reminder that was switched off does not ring', () => {
  const reminder = { messageID: 'a', title: '上班打卡提醒', content: '', extras: {} };
  localNotifications.add({ ...reminder, broadcastTime: String(Date.now() + 60_000) });
  localNotifications.remove('a');
  const times = [...mockPending.values()].map(({ broadcastTime }) => Number(broadcastTime));
  expect(Math.min(...times)).toBeGreaterThan(Date.UTC(2099));
});
