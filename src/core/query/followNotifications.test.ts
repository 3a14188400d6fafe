import { pushService } from '../device/push';
import { followNotifications } from './followNotifications';
import { queryClient } from './queryClient';

test('a notification makes stale what it tells of, and nothing else', () => {
  const hearing = jest.spyOn(pushService, 'addListener');
  followNotifications('task', ['tasks']);
  for (const key of ['tasks', 'circle']) queryClient.setQueryData([key], []);
  const isStale = () =>
    ['tasks', 'circle'].map(key => queryClient.getQueryState([key])?.isInvalidated);
  const push = { messageId: '1', title: '', content: '' };
  hearing.mock.lastCall?.[0]({ ...push, extras: { type: 'schedule' } });
  expect(isStale()).toEqual([false, false]);
  hearing.mock.lastCall?.[0]({ ...push, extras: { type: 'task' } });
  expect(isStale()).toEqual([true, false]);
  queryClient.clear();
});
