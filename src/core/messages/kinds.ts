/** What a chat message can be and carry. */
import { asNumber, type Fields } from '../read';

/** The number of each kind in packets (`msgType`) and in the database (`msg_type`). */
export const MsgTypeCode = {
  text: 0,
  image: 2,
  voice: 3,
  video: 4,
  action: 5,
  location: 6,
  /** The extra tells a card from a location. */
  custom: 6,
  file: 7,
  merge_forward: 9,
  sticker: 10,
  markdown: 11,
  card: 12,
} as const;

export type MessageKind = keyof typeof MsgTypeCode;

export const isMessageKind = (value: unknown): value is MessageKind =>
  typeof value === 'string' && Object.hasOwn(MsgTypeCode, value);

export const mapTypeToMsgType = (kind: string): number =>
  isMessageKind(kind) ? MsgTypeCode[kind] : MsgTypeCode.text;

/** The kind behind a number. Numbers that this version does not know are shown as text. */
export function mapMsgTypeToType(code: unknown, extra?: MessageExtra): MessageKind {
  const kind = KIND_BY_CODE.get(asNumber(code)) ?? 'text';
  return kind === 'location' && extra?.customType !== undefined ? 'custom' : kind;
}

const KIND_BY_CODE = new Map<number | undefined, MessageKind>(
  (Object.keys(MsgTypeCode) as MessageKind[])
    .filter(kind => kind !== 'custom')
    .map(kind => [MsgTypeCode[kind], kind]),
);

/** Which card a custom message draws: the `customType` of its extra. */
export const CustomMsgType = {
  APPROVAL_CARD: 0,
  CHECKIN_CARD: 1,
  OFFICIAL_NOTICE: 2,
  REMINDER_CARD: 3,
  INVITE_CARD: 4,
  CALL_RESULT: 5,
  PRODUCT_CARD: 6,
  CUSTOMER_INVITE_CARD: 7,
  SCHEDULE_CARD: 8,
  MEETING_CARD: 9,
  CS_EVALUATE_CARD: 10,
  PERSONAL_CARD: 11,
} as const;

/** The message that a message replies to. `id` is its fingerprint, `content` one line of it. */
export interface MessageQuote {
  id: string;
  content: string;
  senderName: string;
  type: MessageKind;
}

export interface Mention {
  userId: string;
  nickname: string;
}

/** The customer-service conversation that a message belongs to, and who speaks in it. */
export interface CsExt {
  sessionId?: number;
  logicalId?: string;
  /** "customer", "bot", "agent" or "system". */
  role?: string;
  senderUsername?: string;
  senderName?: string;
  senderAvatar?: string;
}

/** Where content came from that was shared into the app. */
export interface ExternalShare {
  taskId: string;
  platform?: string;
  entry?: string;
  sourceAppId?: string;
  sourceAppName?: string;
  referrer?: string;
  contentKind: string;
  sourceType?: string;
  role: 'shared_content' | 'note';
}

/**
 * What a message carries beside its content, all of it optional. The fields of a custom message's
 * card stand beside these: ./cards reads them.
 */
export interface MessageExtra extends Fields {
  quote?: MessageQuote;
  mentions?: Mention[];
  /** The mentioned user ids again, for the server. */
  to?: string[];
  externalShare?: ExternalShare;
  latitude?: number;
  longitude?: number;
  address?: string;
  /** Seconds. */
  duration?: number;
  /** Pixels. */
  width?: number;
  height?: number;
  fileName?: string;
  /** Bytes. */
  fileSize?: number;
  mimeType?: string;
  thumbnailUrl?: string;
  /** A `CustomMsgType`, or a value of another client's. */
  customType?: unknown;
  cardId?: string;
  cardVersion?: number;
  cs?: CsExt;
  isAi?: true;
  /** 1 marks the message. */
  riskLevel?: number;
  riskType?: string;
  assistantTask?: { taskId: string };

  /** Only on the device that shows the message: */
  uploading?: boolean;
  voiceText?: string;
  voiceTextLoading?: boolean;
  voiceTextError?: boolean;
}
