import { type TaskFormValues, validateTaskForm } from '../../src/tasks/taskText';
import { plan } from './plan';
import { proposalsFor } from './proposals';
import { readRequest } from './request';

function taskFor(userPrompt: string): TaskFormValues {
  const messages = [{ id: '1', senderRole: 'other', msgType: 0, content: '杯子到了' }];
  const request = readRequest({ surface: 'chat', userPrompt, messages });
  const { title } = proposalsFor(request)['chat.create_task']?.params ?? {};
  return { title: String(title), description: '', dueAt: '', remindAt: '' };
}

test.each([
  ['建任务：订会议室', '订会议室'],
  ['建个 15:00 的任务', '杯子到了'],
  ['把 http://a.example:8080/b 记为任务', '杯子到了'],
  ['建任务 Https://a.example/b： 读一遍', '读一遍'],
])('"%s" makes a task of "%s"', (prompt, topic) => {
  expect(taskFor(prompt).title).toBe(`跟进：${topic}`);
});

test('a long order still makes a task that can be saved', () => {
  expect(validateTaskForm(taskFor(`建任务：${'😀'.repeat(300)}`))).toBeNull();
});

test.each([
  ['提醒我周五交合同译稿', false],
  ['唱首歌', true],
])('the words that it knows are the answer to "%s": %s', (userPrompt, isListed) => {
  const capabilities = [{ operationCode: 'chat.create_reminder', name: '创建提醒' }];
  const { answer } = plan(readRequest({ surface: 'chat', userPrompt, capabilities }));
  expect(answer).toMatch(/^【演示】/);
  expect(answer.includes('“提醒”')).toBe(isListed);
});
