/** One example of a message, and how its data are shown and copied. */
import { getCurrentConfig } from '../../core/config';
import type { MessageExtra, MessageKind } from '../../core/messages/kinds';
import type { DisplayMessage } from '../displayMessage';

export interface MessageExampleItem {
  /** A `MsgType`. */
  msgType: number;
  label: string;
  description: string;
  message: DisplayMessage;
  /** The notes over the content and over the extra. */
  contentDesc: string;
  extDesc?: string;
}

/** The numbers of the robots' reference. Only labels: packets and rows hold a `MsgTypeCode`. */
export const MsgType = {
  ACTION: -1,
  TEXT: 0,
  EMOJI: 1,
  PICTURE: 2,
  AUDIT: 3,
  VIDEO: 4,
  FILE: 5,
  LOCATION: 6,
  MERGE_FORWARD: 7,
  CUSTOM: 8,
  ROLE_PERSONA: 9,
  STICKER: 10,
  MARKDOWN: 11,
  CARD: 12,
} as const;

const KINDS: Partial<Record<number, MessageKind>> = {
  [MsgType.ACTION]: 'action',
  [MsgType.PICTURE]: 'image',
  [MsgType.AUDIT]: 'voice',
  [MsgType.VIDEO]: 'video',
  [MsgType.FILE]: 'file',
  [MsgType.LOCATION]: 'location',
  [MsgType.MERGE_FORWARD]: 'merge_forward',
  [MsgType.CUSTOM]: 'custom',
  [MsgType.STICKER]: 'sticker',
  [MsgType.MARKDOWN]: 'markdown',
  [MsgType.CARD]: 'card',
};

export const getMessageType = (msgType: number): MessageKind => KINDS[msgType] ?? 'text';

export const EXAMPLE_SENDER = '999999';
const BUILT_AT = Date.now();

interface ExampleData extends Omit<MessageExampleItem, 'message'> {
  /** An object stands for its JSON. */
  content: string | object;
  extra?: MessageExtra;
}

export const example = ({ content, extra = {}, ...item }: ExampleData): MessageExampleItem => ({
  ...item,
  message: {
    id: `example-${item.label}`,
    type: getMessageType(item.msgType),
    content: typeof content === 'string' ? content : JSON.stringify(content),
    extra,
    senderId: EXAMPLE_SENDER,
    senderName: '示例用户',
    senderAvatar: '',
    isMe: false,
    timestamp: BUILT_AT,
    status: 'sent',
  },
});

/** Addresses in examples are the server's own, so that they show without the internet. */
export const onServer = (path: string) => getCurrentConfig().baseURL + path;
export const samplePage = (name = 'guide') => onServer(`/pages/${name}`);
export const samplePicture = (name = 'guide') => onServer(`/pages/pictures/banner-${name}.png`);
export const sampleIcon = (name = 'guide') => onServer(`/pages/pictures/${name}.png`);

export const buildMessageExampleJson = ({
  message: { type, content, extra },
}: MessageExampleItem) => JSON.stringify({ type, content, extra }, null, 2);

export function formatExampleContent(text: string): string {
  try {
    return JSON.stringify(JSON.parse(text), null, 2);
  } catch {
    return text;
  }
}
