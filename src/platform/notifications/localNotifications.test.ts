import { pushSdk } from '../network/push';
import { localNotifications } from './localNotifications';
import type { LocalNotification } from './localNotifications.types';

/** An iPhone's: it takes none without words, and the library removes only those that have been shown. */
const mockPending = new Map<string, LocalNotification>();
jest.mock('jpush-react-native', () => ({
  addLocalNotification(added: LocalNotification) {
    if (added.title || added.content) mockPending.set(added.messageID, added);
  },
  removeLocalNotification() {},
  clearLocalNotifications: () => mockPending.clear(),
  stopPush() {},
}));
jest.mock('../system/environment', () => ({ environment: { pushAppKey: 'the-key' } }));

const remind = () =>
  localNotifications.add({
    messageID: 'a',
    title: '上班打卡提醒',
    content: '',
    extras: {},
    broadcastTime: String(Date.now() + 60_000),
  });

test('a reminder that was switched off does not ring', () => {
  remind();
  localNotifications.remove('a');
  const times = [...mockPending.values()].map(({ broadcastTime }) => Number(broadcastTime));
  expect(Math.min(...times)).toBeGreaterThan(Date.UTC(2099));
});

test('a sign-out, which stops push, leaves no reminder to the next person', () => {
  remind();
  pushSdk.stopPush();
  expect(mockPending.size).toBe(0);
});
