import type { MessageExtra, MessageKind } from '../core/messages/kinds';

/** One message as the chat room shows it. */
export interface DisplayMessage {
  /** The fingerprint: the key in the list, in the database and on the server. */
  id: string;
  /** Missing until the server has given one. */
  serverId?: string;
  /** In the form that its kind has; a sentence for a recalled message. */
  content: string;
  /** Of the person, whichever of their devices it came from. */
  senderId: string;
  /** Missing for the members of a group: the list looks them up itself. */
  senderAvatar?: string;
  senderName?: string;
  isMe: boolean;
  /** Epoch milliseconds. */
  timestamp: number;
  status: 'sending' | 'sent' | 'failed';
  type: MessageKind;
  extra?: MessageExtra;
}
