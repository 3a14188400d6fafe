import { type Friend, useFriendStore } from '../../im/people/friendStore';
import type { AssistantAction } from './action';
import { actionDetail } from './detail';

useFriendStore.setState({ friends: [{ userId: '7', name: '李娜' } as Friend] });

test.each([
  [{ subtasks: ['读', ' ', { title: '写' }] }, ['子任务 读\n写']],
  [{ tasks: [{ title: '报价', dueAt: '2026-08-28' }] }, ['任务 报价 · 2026-08-28']],
  [{ assigneeId: '7', ownerId: '8' }, ['负责人 李娜', '负责人 8']],
  [{ remark: null, value: '老李', allDay: true }, ['备注 老李']],
])('what %j will write can be read before it is confirmed', (params, rows) => {
  const action = { operationCode: 'task.x', name: '', title: '', description: '说明' };
  const { fields } = actionDetail({ ...(action as AssistantAction), params });
  expect(fields.map(({ label, value }) => `${label} ${value}`)).toEqual(rows);
});
