import { travelTo } from '../../test/zone';
import { creationOf, formOfDraft, formOfTask, updateOf, withDueTime } from './editor/taskForm';
import { buildDueSections, buildSections } from './sections';
import { readTask, sourceRoomOf } from './task';
import { splitTaskContent, validateTaskForm } from './taskText';
import { buildDuePresets, formatDueLabel } from './taskTimes';

const ME = { userId: 'me', name: '我' };
const LI = { userId: 'li', name: '李娜' };

test.each([
  ['  ', '', ''],
  [' 买菜 \n\n青菜\n豆腐 ', '买菜', '青菜\n豆腐'],
  [`${'a'.repeat(202)}\nb`, 'a'.repeat(200), 'aa\nb'],
  [`${'a'.repeat(199)}😀`, 'a'.repeat(199), '😀'],
  [`${'a'.repeat(198)}😀b`, `${'a'.repeat(198)}😀`, 'b'],
])(
  'one text splits into title and description, between characters (%#)',
  (text, title, description) => {
    expect(splitTaskContent(text)).toEqual({ title, description });
  },
);

test.each([
  [{ title: ' ' }, '请输入任务内容'],
  [{ title: 'a'.repeat(201) }, '任务标题不能超过 200 个字符'],
  [{ remindAt: '2025-03-01 09:00:00' }, '设置提醒前请先设置截止时间'],
  [{ dueAt: '2025-3-1 09:30', remindAt: '2025-03-01 09:00:00' }, '时间格式不正确'],
  [{ dueAt: '2025-03-01 09:00:00', remindAt: ' 2025-03-01T09:00 ' }, '提醒时间必须早于截止时间'],
  [{ dueAt: '2025-03-01 09:00:01', remindAt: '2025-03-01 09:00' }, null],
])('%j: %s', (values, mistake) => {
  const sound = { title: '买菜', description: '', dueAt: '', remindAt: '' };
  expect(validateTaskForm({ ...sound, ...values })).toBe(mistake);
});

test('days are the calendar’s, also one of 23 hours', () => {
  travelTo('America/New_York');
  const now = new Date('2025-03-09T12:00');
  const times = ['2025-03-10 00:00:00', 'soon', '2025-03-09 00:00:00', '2025-03-08 23:59:00'];
  const sections = buildDueSections(
    times.map(dueAt => readTask({ dueAt })),
    now,
  );
  expect(
    sections.map(({ title, data }) => [title, ...data.map(it => formatDueLabel(it.dueAt, now))]),
  ).toEqual([
    ['已逾期', '3月8日 23:59'],
    ['今天', '今天 00:00'],
    ['即将截止', '明天 00:00'],
    ['无截止时间', 'soon'],
  ]);
  const nextMonday = (day: string) => buildDuePresets(new Date(`${day}T12:00`)).at(-1)?.value;
  expect(['2025-03-09', '2025-03-10'].map(nextMonday)).toEqual([
    '2025-03-10 18:00:00',
    '2025-03-17 18:00:00',
  ]);
});

test('completed tasks come latest first, and leave their header when hidden', () => {
  const tasks = ['', '2025-03-01 09:00:00', '2025-03-02 09:00:00'].map((completedAt, id) =>
    readTask({ id, status: 1, completedAt }),
  );
  expect(buildSections(tasks, true)[0]?.data.map(({ id }) => id)).toEqual(['2', '1', '0']);
  expect(buildSections(tasks, false)).toEqual([
    { kind: 'completed', title: '已完成事项', data: [] },
  ]);
});

test('a due time that was taken away is not sent, and takes its reminder along', () => {
  const times = { dueAt: '2025-03-02 09:00:00', remindAt: '2025-03-01 09:00:00' };
  const draft = {
    title: '买菜',
    ...times,
    sourceType: 'message',
    followerIds: ['li', 'me', 'all'],
  };
  const form = formOfDraft(draft, ME, [ME, LI]);
  const created = creationOf({ ...form, ...withDueTime(form, '') }, draft, 'me');
  expect(created).toEqual({
    title: '买菜',
    description: '',
    priority: 0,
    sourceType: 'message',
    assigneeId: 'me',
    followerIds: ['li'],
  });

  const task = readTask({ title: '买菜', ...times, version: 4, assignee: LI, followers: [LI] });
  const filled = formOfTask(task);
  const update = updateOf({ ...filled, ...withDueTime(filled, times.remindAt) }, task, 'me');
  expect(update).toMatchObject({
    version: 4,
    followerIds: [],
    dueAt: times.remindAt,
    clearRemindAt: true,
  });
  expect(update).not.toHaveProperty('clearDueAt');
});

test.each([
  ['me', false, 'li'],
  ['li', false, 'me'],
  ['wang', false, undefined],
  ['wang', true, 'li'],
  ['wang', undefined, 'li'],
])('%s finds the message (in a group: %s) in conversation %s', (viewer, isGroup, sessionId) => {
  const task = readTask({
    creator: ME,
    sourceType: 'message',
    sourceConversationId: 'li',
    sourceMessageId: 'm',
    sourceSnapshot: JSON.stringify({ isGroup }),
  });
  expect(sourceRoomOf(task, viewer, [{ id: 'li' }])?.sessionId).toBe(sessionId);
});
