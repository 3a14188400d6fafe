/**
 * What the cards of custom messages carry in their extra. Every text is there: a missing one reads
 * as ''.
 */
import { parseOrNothing } from '../json';
import { asFields, asList, asNumber, asText, asTexts, type Fields, isFields } from '../read';
import type { MessageBody } from './content';

export type ApprovalCardExtra = ReturnType<typeof readApprovalCard>;
export const readApprovalCard = (extra: Fields) => ({
  ...asTexts(
    extra,
    'title',
    'applicant',
    'applyTime',
    'approvalId',
    'url',
    'companyName',
    'tenantId',
  ),
  /** 0 pending, 1 approved, 2 rejected. */
  status: asNumber(extra.status),
  /** "mobile" is the app's own link, "fallback" one that needs a one-time code. */
  urls: asList(extra.urls).map(link => asTexts(link, 'terminal', 'url')),
});

export type CheckinCardExtra = ReturnType<typeof readCheckinCard>;
export const readCheckinCard = (extra: Fields) => ({
  ...asTexts(extra, 'title', 'date', 'remark'),
  items: asList(extra.items).map(item => asTexts(item, 'label', 'value')),
});

/** An official notice, or an invitation into a company. */
export type NoticeCardExtra = ReturnType<typeof readNoticeCard>;
export const readNoticeCard = (extra: Fields) => ({
  ...asTexts(extra, 'title', 'content'),
  link: asTexts(extra.link, 'text', 'url'),
});

export type ReminderCardExtra = ReturnType<typeof readReminderCard>;
export const readReminderCard = (extra: Fields) => ({
  ...asTexts(
    extra,
    'sourceConversationId',
    'sourceMessageId',
    'sourceConversationName',
    'sourceConversationAvatar',
    'sourceSenderName',
    'sourceContent',
  ),
  sourceIsGroup: Boolean(extra.sourceIsGroup),
  /** Epoch milliseconds. */
  remindAt: asNumber(extra.remindAt),
});

export type ProductCardExtra = ReturnType<typeof readProductCard>;
export const readProductCard = (extra: Fields) => ({
  ...asTexts(extra, 'name', 'image', 'relateId'),
  price: asNumber(extra.price),
});

/** A text message may be a product: its content is then the JSON of one. */
export function parseProduct(content: string): ProductCardExtra | null {
  if (!content.trimStart().startsWith('{')) return null;
  const fields = parseOrNothing(content);
  return isFields(fields) && fields.type === 'product' ? readProductCard(fields) : null;
}

export type CustomerInviteCardExtra = ReturnType<typeof readCustomerInviteCard>;
export const readCustomerInviteCard = (extra: Fields) =>
  asTexts(extra, 'inviterId', 'inviterNickname', 'inviterAvatar', 'companyName', 'orgId');

/** A schedule or a meeting. */
export type ScheduleCardExtra = ReturnType<typeof readScheduleCard>;
export const readScheduleCard = (extra: Fields) => ({
  ...asTexts(
    extra,
    'eventId',
    'title',
    'startsAt',
    'endsAt',
    'timezone',
    'location',
    'organizerName',
    'content',
  ),
  allDay: extra.allDay === true,
  attendees: asList(extra.attendees).map(person =>
    asTexts(person, 'userId', 'userName', 'responseStatus'),
  ),
});

/** Asks for a rating of a customer-service conversation. */
export type RatingCardExtra = ReturnType<typeof readRatingCard>;
export const readRatingCard = (extra: Fields) => ({
  ...asTexts(extra, 'agentName', 'agentAvatar'),
  csSessionId: asSessionId(extra.csSessionId),
});

/** It goes into the path of a request as soon as the card is shown. */
function asSessionId(value: unknown): number | undefined {
  const digits = asText(value) ?? '';
  return /^[1-9]\d{0,14}$/.test(digits) ? Number(digits) : undefined;
}

export type PersonalCardExtra = ReturnType<typeof readPersonalCard>;
export const readPersonalCard = (extra: Fields) =>
  asTexts(extra, 'userId', 'username', 'nickname', 'avatar', 'account', 'fromUserId');

/** One message inside a "merge_forward" message. */
export interface MergeForwardItem {
  senderName: string;
  senderId: string;
  senderAvatar: string;
  /** A `MsgTypeCode`. */
  msgType: number;
  /** What stands for the message where its media are not drawn. */
  content: string;
  /** Epoch milliseconds. */
  sendTime: number;
  /** Content and extra of the message, for media and locations. */
  msgContent: string | null;
  ext: string | null;
}

export interface MergeForwardRecord {
  title: string;
  messages: MergeForwardItem[];
}

/** Its messages come as they were said. */
export function parseMergeForward(content: string): MergeForwardRecord {
  const record = asFields(parseOrNothing(content));
  const messages = readMergeForwardItems(record.messages);
  // It holds the newest first, also among those of one second; without times, the order is as meant.
  if (messages.some(({ sendTime }) => sendTime > 0)) messages.reverse();
  return {
    title: asText(record.title) ?? '聊天记录',
    messages: messages.sort((one, other) => one.sendTime - other.sendTime),
  };
}

/** What is no item is left out. */
export function readMergeForwardItems(value: unknown): MergeForwardItem[] {
  return asList(value)
    .filter(isFields)
    .map(fields => ({
      ...asTexts(fields, 'senderName', 'senderId', 'senderAvatar'),
      msgType: asNumber(fields.msgType) ?? 0,
      content: asText(fields.content) ?? '',
      sendTime: asNumber(fields.sendTime) ?? 0,
      msgContent: asText(fields.msgContent) ?? null,
      ext: asText(fields.ext) ?? null,
    }));
}

/**
 * What stands as text in a merged record or a favourite. Other clients put a card or a record there
 * as it is. JSON that people have written themselves stays text.
 */
export function readKeptText(content: string): Pick<MessageBody, 'type' | 'content'> {
  const { messages, body } = asFields(content.startsWith('{') && parseOrNothing(content));
  if (asFields(asList(messages)[0]).senderName !== undefined) {
    return { type: 'merge_forward', content };
  }
  return { type: Array.isArray(asFields(body).elements) ? 'card' : 'text', content };
}
