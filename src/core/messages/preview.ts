/** One line for a message, as the conversation list and the banner show it. */

import { parseOrNothing } from '../json';
import { asFields, asNumber, asTextList } from '../read';
import { twoDigits } from '../time/calendar';
import { decodeMsgContent } from './content';
import { readMessageExtra } from './extra';
import { CustomMsgType, type MessageExtra, MsgTypeCode } from './kinds';
import { summarizeMessage } from './summary';

export interface PreviewInput {
  content: string;
  /** A `MsgTypeCode`. */
  msgType: number;
  extra?: MessageExtra | string | null;
  senderDisplayName?: string;
  /** The signed-in user sent the message. */
  isMine?: boolean;
}

export function formatSessionPreview({ senderDisplayName, ...message }: PreviewInput): string {
  const preview = previewOf(message);
  return senderDisplayName ? `${senderDisplayName}: ${preview}` : preview;
}

/** What a server gives as the last message: a finished preview, or the message's own content. */
export function sanitizeServerSessionPreview(text: string, msgType: number): string {
  const { content, extra } = decodeMsgContent(text);
  const isFinished = content === text && !/^(?:\{|https?:\/\/\S+$)/.test(text);
  return isFinished ? text : formatSessionPreview({ content, msgType, extra });
}

/** The number by which older clients send an emoji. */
const LEGACY_EMOJI = 1;

function previewOf({ content, msgType, extra: given, isMine = false }: PreviewInput): string {
  const extra = readMessageExtra(given) ?? {};
  const seconds = wholeSeconds(extra.duration);
  switch (msgType) {
    case MsgTypeCode.text:
      return summarizeMessage({ type: 'text', content });
    case LEGACY_EMOJI:
      return '[表情]';
    case MsgTypeCode.image:
      return '[图片]';
    case MsgTypeCode.voice:
      return seconds > 0 ? `[语音]${seconds}s` : '[语音]';
    case MsgTypeCode.video:
      return seconds > 0 ? `[视频]${formatDuration(seconds)}` : '[视频]';
    case MsgTypeCode.custom:
      return customPreview(content, extra, isMine);
    case MsgTypeCode.file:
      return `[文件]${extra.fileName ?? ''}`;
    case MsgTypeCode.merge_forward:
      return '[聊天消息]';
    case MsgTypeCode.sticker:
      return '[贴图]';
    case MsgTypeCode.markdown:
      return stripMarkdown(content);
    case MsgTypeCode.card:
      return cardSummary(content);
    default:
      return content;
  }
}

function customPreview(content: string, extra: MessageExtra, isMine: boolean): string {
  switch (extra.customType) {
    case CustomMsgType.CALL_RESULT:
      return formatCallResult(extra, { isMine, fallback: content });
    case CustomMsgType.CUSTOMER_INVITE_CARD:
      return `[客户邀请]${typeof extra.companyName === 'string' ? extra.companyName : ''}`;
    case CustomMsgType.PERSONAL_CARD:
      return `[个人名片]${content}`;
    case CustomMsgType.SCHEDULE_CARD:
      return `[日程]${content}`;
    case CustomMsgType.MEETING_CARD:
      return `[会议]${content}`;
    case 'location':
      return '[位置]';
    default:
      return content;
  }
}

export interface CallResultMeta {
  callType: 'audio' | 'video';
  result: 'completed' | 'cancelled' | 'declined' | 'no_answer' | 'busy' | 'offline';
  /** Whole seconds. */
  duration: number;
}

export function parseCallResultMetadata(value: unknown): CallResultMeta | null {
  const { callType, result, duration } = asFields(value);
  if (callType !== 'audio' && callType !== 'video') return null;
  if (result !== 'completed' && !isUnanswered(result)) return null;
  return { callType, result, duration: wholeSeconds(duration) };
}

/** Whoever has answered or declined a call reads nothing new in the line that it leaves. */
export function isKnownCall(extra: unknown, userId: string): boolean {
  const { customType, knownTo } = asFields(extra);
  return customType === CustomMsgType.CALL_RESULT && asTextList(knownTo).includes(userId);
}

type Unanswered = Exclude<CallResultMeta['result'], 'completed'>;

/** The words for who called and for who was called. */
const UNANSWERED: Readonly<Record<Unanswered, { mine: string; theirs: string }>> = {
  cancelled: { mine: '已取消', theirs: '对方已取消' },
  declined: { mine: '对方已拒绝', theirs: '已拒绝' },
  no_answer: { mine: '对方无应答', theirs: '未接听' },
  busy: { mine: '对方忙线中', theirs: '忙线未接听' },
  offline: { mine: '对方暂时无法接听', theirs: '未接听' },
};

const isUnanswered = (value: unknown): value is Unanswered =>
  typeof value === 'string' && Object.hasOwn(UNANSWERED, value);

export function formatCallResult(
  extra: unknown,
  { isMine, fallback }: { isMine: boolean; fallback?: string },
): string {
  const call = parseCallResultMetadata(extra);
  if (!call) return fallback || '[语音通话]';
  if (call.result === 'completed') return `通话时长 ${formatDuration(call.duration)}`;
  return UNANSWERED[call.result][isMine ? 'mine' : 'theirs'];
}

const wholeSeconds = (value: unknown) => Math.max(0, Math.floor(asNumber(value) ?? 0));

/** "01:05", from an hour on "01:00:05". */
export function formatDuration(seconds: number): string {
  const parts = [Math.floor(seconds / 60) % 60, seconds % 60];
  if (seconds >= 3600) parts.unshift(Math.floor(seconds / 3600));
  return parts.map(twoDigits).join(':');
}

/** No pattern looks past the next opening mark, so that a long hostile text can't hold up the app. */
const stripMarkdown = (text: string) =>
  stripFontTags(text)
    .replace(/!\[([^[\]]*)\]\([^)[]*\)/g, '$1')
    .replace(/\[([^[\]]+)\]\([^)[]*\)/g, '$1')
    // Between two words they may be their own: "5 * 3", "user_name", "138****1234".
    .replace(/(?<=[\p{L}\p{N}])( \* |[*_]|\*{3,})(?=[\p{L}\p{N}])|[*_`]|~~/gu, '$1')
    .replace(/^[ \t]{0,3}#{1,6}[ \t]+/gm, '')
    .replace(/^[ \t]{0,3}>[ \t]?/gm, '')
    .replace(/^[ \t]{0,3}(?:[-+]|\d+\.)[ \t]+/gm, '')
    .replace(/^[ \t]{0,3}-{3,}[ \t]*$/gm, '')
    .replace(/\n{3,}/g, '\n\n')
    .trim();

export const stripFontTags = (text: string) =>
  text.replace(/<font\b[^<>]*>/gi, '').replace(/<\/font\s*>/gi, '');

function cardSummary(content: string): string {
  const card = asFields(parseOrNothing(content));
  const summary = asFields(asFields(card.config).summary).content;
  return typeof summary === 'string' && summary.trim() ? summary : '[卡片消息]';
}
