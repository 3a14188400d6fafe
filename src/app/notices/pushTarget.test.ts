import { pushTarget } from './pushTarget';

test.each([
  [
    { type: 'task', taskId: '42' },
    { name: 'TaskDetail', params: { taskId: 42 } },
  ],
  [
    { type: 'task', taskId: '1890000000000000123' },
    { name: 'TaskDetail', params: { taskId: '1890000000000000123' } },
  ],
  [{ type: 'task', taskId: '0', conversationId: 'li' }, null],
  [{ type: 'task', taskId: '1.5' }, null],
  [
    { type: 'schedule', eventId: 7 },
    { name: 'ScheduleDetail', params: { eventId: '7' } },
  ],
  [
    { conversationId: 'g1', senderName: '项目组', isGroup: 'true' },
    { name: 'ChatRoom', params: { sessionId: 'g1', name: '项目组', isGroup: true } },
  ],
  [
    { conversationId: 'li', name: '新消息' },
    { name: 'ChatRoom', params: { sessionId: 'li', name: '新消息', isGroup: false } },
  ],
  [{ type: 'news' }, null],
])('%j opens %j', (data, target) => {
  expect(pushTarget(data)).toEqual(target);
});
