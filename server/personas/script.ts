/**
 * The one way that every task goes here: a plan, a question, a step that needs permission, a file.
 * Each function gives the task as it is after one thing has happened.
 */
import { Refusal } from '../replies';
import { readyComputer } from './computers';
import type { Details } from './details';

export const DEMO = '【演示回复】';
const FILE_NAME = '任务结果.md';
const QUESTION = '这份结果是给谁看的？';
const PLAN = ['理解目标', '向你确认细节', '整理并交付结果'];

export interface Task {
  id: string;
  personaId: string;
  ownerId: string;
  goal: string;
  /** A failure that the goal asks for happens only the first time. */
  isRetry: boolean;
  status:
    | ('queued' | 'running' | 'waiting_approval' | 'waiting_input')
    | ('completed' | 'failed' | 'cancelled' | 'interrupted');
  createdAt: number;
  startedAt?: number;
  deviceId?: string;
  plan?: string[];
  answer?: string;
  approval?: { id: string; toolName: string; reason: string; status: string };
  artifact?: { id: string; name: string; size?: number; ossUrl?: string };
  resultSummary?: string;
  errorCode?: string;
  events: { id: string; type: string; title: string; at: number; detail?: object }[];
}

/** When it happens, and an id for what it makes. */
export interface Moment {
  id: string;
  at: number;
}

interface Workplace {
  assistant: Details;
  /** Gives the file's address. */
  store(bytes: Uint8Array, name: string): string;
}

/** It goes on without the user. */
export const isBusy = ({ status }: Task) => status === 'queued' || status === 'running';

export function proceed(task: Task, moment: Moment, { assistant, store }: Workplace): Task {
  const { id, at } = moment;
  const { goal, answer, approval, artifact } = task;
  const then = (type: string, title: string, changes: Partial<Task>, detail?: object) =>
    note({ ...task, ...changes }, moment, { type, title, detail });

  if (task.status === 'queued') {
    const deviceId = readyComputer(assistant.agentDeviceId);
    return then('plan', '已制定计划', { status: 'running', startedAt: at, deviceId, plan: PLAN });
  }
  if (!task.isRetry && goal.includes('中断')) return interrupt(task, moment);
  if (!task.isRetry && goal.includes('失败')) {
    return then('error', '执行出错', { status: 'failed', errorCode: 'DEMO_FAILURE' });
  }
  if (answer === undefined) {
    const detail = { questionId: id, text: QUESTION };
    return then('question', QUESTION, { status: 'waiting_input' }, detail);
  }
  if (assistant.permissionPreset === 'readonly') {
    const resultSummary = '（演示）已看过相关资料。权限是只读，没有写入文件。';
    return then('result', '任务完成', { status: 'completed', resultSummary });
  }
  if (assistant.permissionPreset === 'standard' && !approval) {
    const reason = `覆盖工作区里的“${FILE_NAME}”（演示，不会改动任何文件）`;
    return then('approval', '请求写入文件', {
      status: 'waiting_approval',
      approval: { id, toolName: '写入文件', reason, status: 'pending' },
    });
  }
  if (!artifact) return then('tool', `正在写入${FILE_NAME}`, { artifact: { id, name: FILE_NAME } });

  const file = Buffer.from(
    `# 演示结果\n\n本地服务没有接入大模型，这份文件由脚本生成。\n\n- 目标：${goal}\n- 读者：${answer}\n`,
  );
  return then('result', '任务完成', {
    status: 'completed',
    resultSummary: `（演示）结果已写入${FILE_NAME}。`,
    artifact: { ...artifact, size: file.length, ossUrl: store(file, FILE_NAME) },
  });
}

export function takeAnswer(task: Task, moment: Moment, questionId: string, answer: string): Task {
  const question = task.events.findLast(({ type }) => type === 'question');
  if (task.status !== 'waiting_input' || question?.id !== questionId) {
    throw new Refusal('000409', '这个问题已不需要回答');
  }
  const answered: Task = { ...task, status: 'running', answer };
  return note(answered, moment, { type: 'answer', title: `你的回答：${answer}` });
}

export function decide(task: Task, moment: Moment, approvalId: string, isAllowed: boolean): Task {
  const { approval } = task;
  if (task.status !== 'waiting_approval' || approval?.id !== approvalId) {
    throw new Refusal('000409', '这个请求已处理');
  }
  const changes: Partial<Task> = isAllowed
    ? { status: 'running', approval: { ...approval, status: 'allowed' } }
    : { status: 'failed', approval: { ...approval, status: 'rejected' }, errorCode: 'REJECTED' };
  const title = isAllowed ? '你允许了一次' : '你拒绝了请求';
  return note({ ...task, ...changes }, moment, { type: 'decision', title });
}

export function cancel(task: Task, moment: Moment): Task {
  if (!isBusy(task) && !task.status.startsWith('waiting')) {
    throw new Refusal('000409', '任务已结束');
  }
  const approval = task.approval?.status === 'pending' ? undefined : task.approval;
  const cancelled: Task = { ...task, status: 'cancelled', approval, artifact: undefined };
  return note(cancelled, moment, { type: 'cancel', title: '你取消了任务' });
}

export function interrupt(task: Task, moment: Moment): Task {
  const changes = { status: 'interrupted', errorCode: 'DEVICE_OFFLINE' } as const;
  const event = { type: 'error', title: '与电脑的连接已断开' };
  return note({ ...task, ...changes, artifact: undefined }, moment, event);
}

const note = (
  task: Task,
  moment: Moment,
  event: Omit<Task['events'][number], keyof Moment>,
): Task => ({ ...task, events: [...task.events, { ...moment, ...event }] });
