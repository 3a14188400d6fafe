import type { TaskSourceSnapshot } from '../../chat/taskSource';
import { extractPureUserId } from '../../core/ids';
import { insertAssistantReply } from '../../core/messages/assistantReply';
import { summarizeMessage } from '../../core/messages/summary';
import { asNumber, asOneOf } from '../../core/read';
import { addDays, localTime, toDateKeyFromDate } from '../../core/time/calendar';
import { HOUR } from '../../core/time/durations';
import { useMessageStore } from '../../im/messages/messageStore';
import { isHumanId } from '../../people/person';
import type { TaskSource } from '../../tasks/task';
import { taskApi } from '../../tasks/taskApi';
import { type AssistantExecutionContext, MESSAGE_KINDS } from '../context/input';
import { paragraphOf } from '../context/plainText';
import { formatLocalTime, parseLocalTime } from '../localTimes';
import type { AssistantAction } from './action';
import { createDocument } from './cloud';
import { changeTasks, copy, copyContent, createLocalReminder, type Operations } from './effects';
import {
  needed,
  normalizeDateTime,
  normalizePriority,
  stringList,
  stringParam,
  withUnreadableTimes,
} from './params';

export const chatOperations: Operations = {
  async 'chat.create_task'(action, context) {
    const { params } = action;
    const dueAt = normalizeDateTime(params.dueAt);
    const remindAt = normalizeDateTime(params.remindAt);
    // The server refuses a task whose reminder doesn't come before its due time.
    const isInTime = !remindAt || (!!dueAt && remindAt < dueAt);
    const task = await changeTasks(() =>
      taskApi.create({
        title: stringParam(params.title, action.title),
        description: stringParam(params.description, action.description),
        priority: normalizePriority(params.priority),
        dueAt,
        remindAt: isInTime ? remindAt : undefined,
        ...sourceOf(action, context),
      }),
    );
    const summary = isInTime ? '已创建任务' : '已创建任务，未设提醒';
    return {
      summary: withUnreadableTimes(summary, [params.dueAt, params.remindAt]),
      detail: `任务「${task.title}」已创建${task.dueAt && `，截止 ${task.dueAt}`}`,
    };
  },

  'chat.create_reminder'(action, context) {
    const { conversationId, conversationName, isGroup, messages } = context;
    const { id: messageId, senderName } = citedBy(action, context) ?? messages.at(-1) ?? {};
    return createLocalReminder(action, {
      conversationId,
      conversationName,
      isGroup,
      messageId,
      senderName,
    });
  },

  async 'chat.create_schedule'(action, context) {
    const scheduleDraft = buildScheduleDraft(action, context);
    const start = scheduleDraft.startsAt.slice('YYYY-'.length, -':ss'.length).replace('T', ' ');
    return { summary: '已预填日程', detail: `${scheduleDraft.title} · ${start}`, scheduleDraft };
  },

  async 'chat.save_to_cloud'({ params, description }, { conversationName }) {
    const title = stringParam(params.title, `${conversationName}摘要`);
    const content = [paragraphOf(stringParam(params.content, description))];
    const created = await createDocument({}, title, { type: 'doc', content });
    return { summary: '已保存到云文档', detail: `文档「${title}」已创建`, ...created };
  },

  'chat.summarize': action => copyContent(action, '已复制总结', 'summary'),

  async 'chat.generate_reply'({ params }, { conversationId }) {
    const detail = needed(stringParam(params.content, params.reply), 'AI 未生成可用回复');
    // By now another chat may be in front.
    const { currentConversationId } = useMessageStore.getState();
    const isInFront = extractPureUserId(currentConversationId) === conversationId;
    if (isInFront && insertAssistantReply(detail)) return { summary: '已插入输入框', detail };
    await copy(detail);
    return { summary: '已复制回复', detail, isOnClipboard: true };
  },
};

const citedBy = (action: AssistantAction, { messages }: AssistantExecutionContext) =>
  messages.find(({ id }) => id === action.sourceMessageIds[0]);

/** Without the snapshot the task's link to its message would open a group as if it were a person. */
function sourceOf(action: AssistantAction, context: AssistantExecutionContext): TaskSource {
  const { conversationId, conversationName, isGroup } = context;
  const source = { sourceType: 'message', sourceConversationId: conversationId };
  const message = citedBy(action, context);
  if (!message) return source;
  const type = MESSAGE_KINDS[message.msgType] ?? 'text';
  const snapshot: TaskSourceSnapshot = {
    messageType: type,
    senderId: message.senderId,
    sentAt: Number(message.seq),
    conversationName,
    isGroup,
    summary: summarizeMessage({ type, content: message.content }),
  };
  return { ...source, sourceMessageId: message.id, sourceSnapshot: JSON.stringify(snapshot) };
}

function buildScheduleDraft(action: AssistantAction, context: AssistantExecutionContext) {
  const { params } = action;
  const start = parseLocalTime(params.startsAt || params.startAt) ?? nextMorningNine();
  const end = parseLocalTime(params.endsAt || params.endAt) ?? start;
  return {
    title: stringParam(params.title, action.title),
    description: stringParam(params.description),
    location: stringParam(params.location),
    startsAt: toLocalIso(start),
    endsAt: toLocalIso(end > start ? end : start + HOUR),
    allDay: params.allDay === true,
    eventType: asOneOf(params.eventType, ['meeting']) ?? ('schedule' as const),
    attendeeUserIds: stringList(params.attendeeUserIds ?? params.participants).filter(isHumanId),
    reminderMinutes: asOneOf(asNumber(params.reminderMinutes), [0, 5, 15, 30, 60]),
    sourceConversationId: context.conversationId,
    sourceConversationIsGroup: context.isGroup,
    sourceMessageIds: action.sourceMessageIds,
  };
}

const nextMorningNine = () =>
  localTime(addDays(toDateKeyFromDate(Date.now()), 1), '09:00').getTime();

const toLocalIso = (time: number) => formatLocalTime(time).replace(' ', 'T');
