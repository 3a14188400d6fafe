import type { PushNotificationEvent } from '../../platform/network/push.types';

/** The vendor: gives an id after so many questions, and lets tests push. */
const mockVendor = {
  questionsBeforeId: 0,
  isStopped: false,
  starts: 0,
  notify: (_: PushNotificationEvent) => {},
  tellApp: (_: PushNotificationEvent) => {},
};

jest.mock('../../platform/network/push', () => ({
  pushSdk: {
    init: () => {
      mockVendor.starts += 1;
    },
    setBackgroundEnable: () => {},
    requestPermission: () => {},
    getRegistrationID: (callback: (result: { registerID: string }) => void) => {
      mockVendor.questionsBeforeId -= 1;
      const hasId = mockVendor.questionsBeforeId < 0 && !mockVendor.isStopped;
      callback({ registerID: hasId ? 'id-1' : '' });
    },
    resumePush: () => {
      mockVendor.isStopped = false;
    },
    addCustomMessageListener: (callback: typeof mockVendor.tellApp) => {
      mockVendor.tellApp = callback;
    },
    addConnectEventListener: () => {},
    addNotificationListener: (callback: typeof mockVendor.notify) => {
      mockVendor.notify = callback;
    },
  },
}));

const SETTINGS = { appKey: 'key', channel: 'dev', production: true };

/** A process of its own for each test: the service starts once. */
let push: typeof import('./push');

beforeEach(() => {
  jest.useFakeTimers();
  jest.isolateModules(() => {
    push = require('./push');
  });
  mockVendor.starts = 0;
  mockVendor.questionsBeforeId = 0;
});
afterEach(() => jest.useRealTimers());

test('the vendor starts once, and the id is asked for until it comes', async () => {
  mockVendor.questionsBeforeId = 3;
  const starts = Promise.all([
    push.pushService.initialize(SETTINGS),
    push.pushService.initialize(SETTINGS),
    push.getPushRegisterId(),
  ]);
  await jest.advanceTimersByTimeAsync(3000);
  expect(await starts).toEqual([true, true, 'id-1']);
  expect(mockVendor.starts).toBe(1);
});

test('a build without a key starts no push, and nobody waits for it', async () => {
  mockVendor.questionsBeforeId = Number.POSITIVE_INFINITY;
  const started = push.pushService.initialize({ ...SETTINGS, appKey: '' });
  expect([await push.getPushRegisterId(), await started, mockVendor.starts]).toEqual([
    '',
    false,
    0,
  ]);
});

test('nobody waits for an id that does not come', async () => {
  expect(await push.getPushRegisterId()).toBe('');

  mockVendor.questionsBeforeId = Number.POSITIVE_INFINITY;
  const started = push.pushService.initialize(SETTINGS);
  const id = push.getPushRegisterId();
  await jest.advanceTimersByTimeAsync(15_000);
  expect([await started, await id]).toEqual([true, '']);

  mockVendor.questionsBeforeId = 0;
  expect(await push.getPushRegisterId()).toBe('id-1');
});

test('after a sign-out and a restart, whoever signs in has an id again', async () => {
  mockVendor.isStopped = true;
  const started = push.pushService.initialize(SETTINGS);
  await jest.advanceTimersByTimeAsync(15_000);
  expect([await started, await push.getPushRegisterId()]).toEqual([true, 'id-1']);
});

test.each<[string, Partial<PushNotificationEvent>, unknown[]]>([
  [
    'a chat',
    { extras: { type: 'chat', conversationId: '7', isGroup: 'true' }, title: '项目组' },
    ['navigateToChat', { conversationId: '7', name: '项目组', isGroup: true }],
  ],
  [
    'a chat without a title',
    { extras: { type: 'chat', conversationId: '7' } },
    ['navigateToChat', { conversationId: '7', name: '新消息', isGroup: false }],
  ],
  ['a task', { extras: { type: 'task', taskId: '42' } }, ['navigateToTask', { taskId: '42' }]],
  ['a task without id', { extras: { type: 'task' } }, []],
  [
    'an arrival',
    { notificationEventType: 'notificationArrived', extras: { type: 'task', taskId: '1' } },
    [],
  ],
  [
    'away, as on Android',
    { notificationEventType: 'notificationDismissed', extras: { type: 'task', taskId: '1' } },
    [],
  ],
])('tapping %s', async (_, event, expected) => {
  await push.pushService.initialize(SETTINGS);
  const opened: unknown[] = [];
  for (const name of ['navigateToChat', 'navigateToTask', 'navigateToSchedule']) {
    push.pushService.registerHandler(name, data => opened.push(name, data));
  }
  mockVendor.notify({ messageID: 'm1', ...event });
  expect(opened).toEqual(expected);
});

test('listeners hear whatever comes, and one that fails keeps no tap from opening', async () => {
  jest.spyOn(console, 'error').mockImplementation();
  const { pushService } = push;
  await pushService.initialize(SETTINGS);
  const heard: string[] = [];
  pushService.addListener(() => {
    throw new Error('broken');
  });
  pushService.addListener(({ title }) => heard.push(title));
  pushService.registerHandler('navigateToTask', () => heard.push('opened'));

  mockVendor.notify({ messageID: 'm1', notificationEventType: 'notificationArrived' });
  mockVendor.tellApp({ messageID: 'm2', extras: { title: '公告', type: 'task', taskId: '1' } });
  mockVendor.notify({ messageID: 'm3', title: '任务', extras: { type: 'task', taskId: '1' } });
  expect(heard).toEqual(['新消息', '公告', '任务', 'opened']);
});
