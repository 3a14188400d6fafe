/** What is stored of a message that is kept. The account's other phones read it. */
import { parseMergeForward, parseProduct, readKeptText } from '../../core/messages/cards';
import {
  hasAnyEmojiMarker,
  type MessageBody,
  parseFileContent,
  stripAllMarkers,
  UNKNOWN_FILE_NAME,
} from '../../core/messages/content';
import { MsgTypeCode } from '../../core/messages/kinds';
import { formatSessionPreview } from '../../core/messages/preview';
import { summarizeMessage } from '../../core/messages/summary';
import { asOneOf } from '../../core/read';

export interface KeptMessage extends MessageBody {
  id: string;
  /** The group's id, or the ids of the two users joined by "-"; empty outside of a chat. */
  combineId: string;
  /** 1 in a group. */
  sessionType: 0 | 1;
  /** Of the conversation or the sender. */
  displayName?: string;
}

export function favoriteOfMessage(message: KeptMessage): { contentType: string; content: string } {
  const { type, content, extra, combineId, sessionType, displayName } = message;
  return {
    contentType: inferContentTypeFromMessage(message),
    content: JSON.stringify({
      msgType: type,
      text: wordsOfCode(message) ?? getFavoriteDisplayContentFromMessage(message),
      raw: content,
      extra,
      ctx: { combineId, sessionType, displayName },
    }),
  };
}

/** Of a product, a card or a record of a chat. Other clients keep the code alone, which nobody can read. */
export function wordsOfCode({ type, content }: { type: unknown; content: string }) {
  if (type !== 'merge_forward') return parseProduct(content)?.name ?? wordsOfCard(content);
  const { title, messages } = parseMergeForward(content);
  const lines = messages.map(
    item => `${item.senderName}: ${summarizeMessage(readKeptText(item.content))}`,
  );
  return [title, ...lines].join('\n');
}

/** Undefined for what is none. */
export const wordsOfCard = (content: string): string | undefined =>
  readKeptText(content).type === 'card'
    ? formatSessionPreview({ content, msgType: MsgTypeCode.card })
    : undefined;

/**
 * The server knows a message by the digits of its id. They stay text, since a fingerprint has more
 * of them than a number holds. Undefined for an id that has none but zeros.
 */
export const sourceIdOf = (messageId: string): string | undefined =>
  messageId.replace(/\D/g, '').replace(/^0+/, '') || undefined;

/** Empty for a text of emoji alone. */
export const withoutEmoji = (text: string) => stripAllMarkers(text).replaceAll('\u200b', '').trim();

const KEPT_AS_THEY_ARE = ['image', 'video', 'voice', 'file', 'location'] as const;

function inferContentTypeFromMessage({ type, content }: MessageBody): string {
  const isEmoji = hasAnyEmojiMarker(content) && withoutEmoji(content) === '';
  return asOneOf(type, KEPT_AS_THEY_ARE) ?? (isEmoji ? 'emoji' : 'text');
}

function getFavoriteDisplayContentFromMessage(message: MessageBody): string {
  const { type, content, extra } = message;
  const name = type === 'file' ? parseFileContent(content, extra).name : UNKNOWN_FILE_NAME;
  if (name !== UNKNOWN_FILE_NAME) return name;
  return asOneOf(type, KEPT_AS_THEY_ARE) ? summarizeMessage(message) : content;
}
