/** What the person reads of an action before and after it runs. */
import { asFields, asList, type Fields } from '../../core/read';
import { findFriend } from '../../im/people/friendStore';
import { nameOf } from '../../people/person';
import { type AssistantAction, headingOf } from './action';
import { type AssistantActionKind, actionKindForOperation } from './kinds';
import { stringList, stringParam } from './params';

export interface AssistantDetailField {
  label: string;
  value: string;
}

export interface AssistantDetail {
  kind: AssistantActionKind;
  /** Missing for a plain message. */
  operationId?: string;
  title: string;
  body: string;
  fields: readonly AssistantDetailField[];
}

export function actionDetail(action: AssistantAction): AssistantDetail {
  const { operationCode, operationId, params, result } = action;
  const body = actionDetailBody(action);
  return {
    kind: actionKindForOperation(operationCode),
    operationId,
    title: headingOf(action),
    body: result?.detail ? `${body}\n\n执行结果：${result.detail}` : body,
    fields: actionDetailFields(params).filter(({ value }) => value.trim() !== body),
  };
}

function actionDetailBody({ operationCode, params, description }: AssistantAction): string {
  if (operationCode.startsWith('cloud_document.'))
    return stringParam(params.content, params.summary, description);
  const isText = operationCode === 'chat.summarize' || operationCode === 'chat.generate_reply';
  return isText ? stringParam(params.content, description) : description;
}

/** Whatever an action writes or copies at once has a label: nothing is confirmed unseen. */
const LABELS = new Map(
  Object.entries({
    title: '标题',
    description: '说明',
    content: '内容',
    message: '内容',
    statusUpdate: '内容',
    summary: '总结',
    reply: '回复',
    dueAt: '截止时间',
    remindAt: '提醒时间',
    reminderTime: '提醒时间',
    startsAt: '开始时间',
    startAt: '开始时间',
    endsAt: '结束时间',
    endAt: '结束时间',
    location: '地点',
    priority: '优先级',
    assigneeId: '负责人',
    ownerId: '负责人',
    eventType: '类型',
    reminderMinutes: '提前提醒',
    remark: '备注',
    value: '备注',
    starMark: '星标',
    favorite: '星标',
    subtasks: '子任务',
    tasks: '任务',
    versionName: '版本名称',
  }),
);

const actionDetailFields = (params: Fields): AssistantDetailField[] =>
  Object.entries(params).flatMap(([key, value]) => {
    const label = LABELS.get(key);
    const text = (WORDINGS.get(key) ?? show)(value ?? '');
    return label && text !== '' ? [{ label, value: text }] : [];
  });

const WORDINGS = new Map([
  ['subtasks', showTasks],
  ['tasks', showTasks],
  ['assigneeId', showPerson],
  ['ownerId', showPerson],
]);

/** One on each line. An entry is a title, or a record that has one. */
function showTasks(tasks: unknown): string {
  const lineOf = (task: unknown) => {
    const { title, description, dueAt } = asFields(task);
    return stringList([task, title, description, dueAt]).join(' · ');
  };
  return asList(tasks).map(lineOf).filter(Boolean).join('\n');
}

function showPerson(id: unknown): string {
  const friend = findFriend(String(id));
  return friend ? nameOf(friend) : show(id);
}

function show(value: unknown): string {
  if (Array.isArray(value)) return value.map(show).join('、');
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}
