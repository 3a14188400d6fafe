/** What a quote, a reminder, a task's title or a merged record says of a message, in one line. */
import { parseOrNothing } from '../json';
import { asFields, asList } from '../read';
import { parseProduct } from './cards';
import type { MessageKind } from './kinds';

const SUMMARIES: Readonly<Partial<Record<MessageKind, string>>> = {
  image: '[图片]',
  voice: '[语音]',
  video: '[视频]',
  file: '[文件]',
  location: '[位置]',
  merge_forward: '[聊天记录]',
  sticker: '[贴图]',
  custom: '[卡片消息]',
  card: '[卡片消息]',
};

interface Summarized {
  type: MessageKind;
  content: string;
}

export function summarizeMessage(message: Summarized): string {
  const isProduct = message.type === 'text' && parseProduct(message.content) !== null;
  return SUMMARIES[isProduct ? 'card' : message.type] ?? message.content;
}

/**
 * What stands as text in a merged record or a favourite. Other clients put a card or a record there
 * as it is. JSON that people have written themselves stays text.
 */
export function readKeptText(content: string): Summarized {
  const { messages, body } = asFields(content.startsWith('{') && parseOrNothing(content));
  if (asFields(asList(messages)[0]).senderName !== undefined) {
    return { type: 'merge_forward', content };
  }
  return { type: Array.isArray(asFields(body).elements) ? 'card' : 'text', content };
}

/** The same for whoever reads it in place of the message: the content of a card says what it is about. */
export const retellMessage = (message: Summarized): string =>
  (message.type === 'custom' && message.content) || summarizeMessage(message);
