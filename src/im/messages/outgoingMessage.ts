import type { MessageExtra, MessageKind } from '../../core/messages/kinds';
import { currentPath } from '../../platform/storage/currentPath';

export interface OutgoingMessage {
  type: MessageKind;
  /** In the form that the kind has. */
  content: string;
  extra?: MessageExtra;
  /** A new one when left out. The server takes the same one twice for the same message. */
  fingerprint?: string;
}

/** A stored message as it can be used: while its file waits to be uploaded, its content is a path. */
export const withCurrentPath = <Stored extends OutgoingMessage>(message: Stored): Stored =>
  message.extra?.uploading ? { ...message, content: currentPath(message.content) } : message;
