/** What the forward picker is opened with. */
import { type MergeForwardItem, readMergeForwardItems } from '../../core/messages/cards';
import { readMessageExtra } from '../../core/messages/extra';
import { isMessageKind, type MessageExtra, type MessageKind } from '../../core/messages/kinds';
import { asFields, asList, asNumber, asText, type Fields } from '../../core/read';

export interface ForwardSourceMessage {
  /** The fingerprint, or any id for what is no stored message. */
  id: string;
  content: string;
  type: MessageKind;
  /** Epoch milliseconds. */
  timestamp: number;
  /** To be merged, the first message has the whole record in `mergeData`. */
  extra?: MessageExtra;
}

export interface ForwardMessageParams {
  messageId: string;
  messageContent: string;
  /** A text, when left out. */
  messageType?: MessageKind;
  timestamp?: number;
  extra?: MessageExtra;
}

export interface ForwardParams {
  mode: 'individual' | 'merge';
  /** In the order of sending. */
  messages: readonly ForwardSourceMessage[];
}

/** Null when there is nothing to forward. */
export function readForwardMulti({ mode, messages }: Fields): ForwardParams | null {
  const read = asList(messages).flatMap(message => readMessage(asFields(message)) ?? []);
  return read.length > 0 && (mode === 'individual' || mode === 'merge')
    ? { mode, messages: read }
    : null;
}

/** Null when there is nothing to forward. */
export function readForwardMessage(given: Fields): ForwardMessageParams | null {
  const { messageId: id, messageContent: content, messageType: type, timestamp, extra } = given;
  const message = readMessage({ id, content, type, timestamp, extra });
  if (!message?.content) return null;
  return {
    messageId: message.id,
    messageContent: message.content,
    messageType: message.type,
    timestamp: message.timestamp,
    extra: message.extra,
  };
}

function readMessage({ id, content, type, timestamp, extra }: Fields): ForwardSourceMessage | null {
  const messageId = asText(id);
  if (!messageId || typeof content !== 'string') return null;
  return {
    id: messageId,
    content,
    type: isMessageKind(type) ? type : 'text',
    timestamp: asNumber(timestamp) ?? Date.now(),
    extra: readMessageExtra(extra),
  };
}

export const mergeDataOf = ([first]: readonly ForwardSourceMessage[]): MergeForwardItem[] =>
  readMergeForwardItems(first?.extra?.mergeData);
