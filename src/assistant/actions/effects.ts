/** What operations of several surfaces do alike. */
import { ownUserId } from '../../auth/ownUser';
import { reminderService } from '../../chat/reminders/reminderService';
import { RefusedError } from '../../core/errors';
import { queryClient } from '../../core/query/queryClient';
import { clipboard } from '../../platform/sharing/clipboard';
import { uuid } from '../../platform/system/crypto';
import type { ReminderRequest } from '../../storage/messages/reminderDAO';
import { taskKeys } from '../../tasks/taskQueries';
import type { AssistantExecutionContext } from '../context/input';
import { formatLocalTime } from '../localTimes';
import type { AssistantAction, AssistantActionResult } from './action';
import { needed, normalizeTimestamp, stringParam } from './params';

export type Operation = (
  action: AssistantAction,
  context: AssistantExecutionContext,
) => Promise<AssistantActionResult>;

/** By their codes. */
export type Operations = Readonly<Record<string, Operation>>;

/** The action's `content`, else the first of the other parameters that it has, else its description. */
export async function copyContent(
  { params, description }: AssistantAction,
  summary: string,
  ...others: string[]
): Promise<AssistantActionResult> {
  const texts = [params.content, ...others.map(name => params[name]), description];
  const detail = needed(stringParam(...texts), 'AI 未生成可用内容');
  await copy(detail);
  return { summary, detail, isOnClipboard: true };
}

/** A browser may refuse, in English. */
export const copy = (text: string) =>
  clipboard.setText(text).catch(cause => {
    throw new Error('复制失败', { cause });
  });

type ReminderSource = Omit<ReminderRequest, 'content' | 'remindAt' | 'messageId'> & {
  messageId?: string;
};

export async function createLocalReminder(
  { params, description }: AssistantAction,
  { messageId = uuid(), ...source }: ReminderSource,
): Promise<AssistantActionResult> {
  const content = stringParam(params.content, description);
  const remindAt = normalizeTimestamp(params.remindAt || params.reminderTime);
  const request = { ...source, messageId, content, remindAt };
  await reminderService.scheduleReminder(request).catch(async error => {
    const reminders = await reminderService.getConversationReminders(source.conversationId);
    const isSet = reminders.some(set => set.remindAt === remindAt && set.content === content);
    if (isSet) throw error;
    // A message has one reminder for a time. Another thing to think of then leads to the chat only.
    await reminderService.scheduleReminder({ ...request, messageId: uuid() });
  });
  const minute = formatLocalTime(remindAt).slice(0, -':ss'.length);
  return { summary: '已创建提醒', detail: `将在 ${minute} 提醒你：${content}` };
}

/** One after another, and none of them in the name of whoever signs in next. */
export async function inTurn<Item, Result>(
  items: readonly Item[],
  step: (item: Item) => Promise<Result>,
): Promise<Result[]> {
  const userId = ownUserId();
  const results = [];
  for (const item of items) {
    if (ownUserId() !== userId) throw new RefusedError('用户未登录');
    results.push(await step(item));
  }
  return results;
}

/** Open screens follow, also where only a part of the change was made. */
export const changeTasks = <Result>(change: () => Promise<Result>) =>
  change().finally(() => void queryClient.invalidateQueries({ queryKey: taskKeys.all }));
