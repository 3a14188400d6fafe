/** What a quote, a reminder, a task's title or a merged record says of a message, in one line. */
import { parseProduct } from './cards';
import type { MessageBody } from './content';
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

type Summarized = Pick<MessageBody, 'type' | 'content'>;

export function summarizeMessage(message: Summarized): string {
  const isProduct = message.type === 'text' && parseProduct(message.content) !== null;
  return SUMMARIES[isProduct ? 'card' : message.type] ?? message.content;
}

/** The same for whoever reads it in place of the message: the content of a card says what it is about. */
export const retellMessage = (message: Summarized): string =>
  (message.type === 'custom' && message.content) || summarizeMessage(message);
