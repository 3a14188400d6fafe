/** What a task takes over from the message that it is made from. */
import { withEmojiCharacters } from '../core/messages/content';
import type { MessageKind } from '../core/messages/kinds';
import { retellMessage } from '../core/messages/summary';
import { cutTo, portionsOf } from '../ui/text/portions';
import type { DisplayMessage } from './displayMessage';

/** Portions of a long text that a task's field takes. The message stays at hand as its source. */
const MOST_PORTIONS = 4;
/** The message may be far longer than all that a task can hold. */
const LONGEST_SUMMARY = 500;

/** Stored with the task, as JSON. */
export interface TaskSourceSnapshot {
  messageType: MessageKind;
  senderId: string;
  /** Epoch milliseconds. */
  sentAt: number;
  conversationName: string;
  isGroup: boolean;
  summary: string;
}

export const summarizeMessageForTask = (message: DisplayMessage): string =>
  withEmojiCharacters(portionsOf(retellMessage(message)).slice(0, MOST_PORTIONS).join('')) ||
  '[消息]';

export const buildTaskSourceSnapshot = (
  message: DisplayMessage,
  conversation: { name: string; isGroup: boolean },
): TaskSourceSnapshot => ({
  messageType: message.type,
  senderId: message.senderId,
  sentAt: message.timestamp,
  conversationName: conversation.name,
  isGroup: conversation.isGroup,
  summary: cutTo(summarizeMessageForTask(message), LONGEST_SUMMARY),
});

export const extractMentionedUserIds = ({ extra }: DisplayMessage): string[] =>
  extra?.mentions?.map(({ userId }) => userId) ?? [];
