import type { MessageExtra, MessageKind } from '../../core/messages/kinds';

export interface OutgoingMessage {
  type: MessageKind;
  /** In the form that the kind has. */
  content: string;
  extra?: MessageExtra;
  /** A new one when left out. The server takes the same one twice for the same message. */
  fingerprint?: string;
}
