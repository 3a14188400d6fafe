import type { ComponentType } from 'react';
import type { LinkHandlers } from '../../media/markdown/MessageText';
import type { DisplayMessage } from '../displayMessage';
import type { Room } from '../roomContext';

/** How one kind of message is drawn. ./views has the table. */
export interface MessageView {
  /** Used again for other messages as the list scrolls: state of its own must follow `message.id`. */
  Content: ComponentType<MessageViewProps>;
  /** "bubble": in the coloured frame. "bare": it brings its own ground, as pictures and cards do. */
  frame: 'bubble' | 'bare';
  /** Stands in the middle of the conversation, without its sender. */
  isCentred?: boolean;
  /** A long press on it asks for nothing: it has buttons and fields of its own. */
  hasNoMenu?: boolean;
  /** A tap on the message as a whole. */
  onPress?(message: DisplayMessage, room: Room): void;
  /** The same, also where messages are only looked at. */
  onOpen?(message: DisplayMessage): void;
}

export interface MessageViewProps {
  message: DisplayMessage;
  /** Missing while messages are being selected. */
  links?: LinkHandlers;
  /** For the long press on a button inside the message, which a phone does not hand upwards. */
  openMenu(): void;
}
