/** The open chat room, as the messages in it and the actions on them know it. */

import { createContext, type ReactNode, use } from 'react';
import type { Peer } from '../im/messages/peer';
import type { MediaSendResult, OutgoingMedia } from '../media/upload/sendMedia';
import type { MessageOperations } from './controller/openConversation';
import type { DisplayMessage } from './displayMessage';

/** A new object only when the title changes. */
export interface Room extends MessageOperations {
  peer: Peer;
  /** What the conversation is called, without the number of its members. */
  title: string;
  /** Uploads a file of this phone and sends it. Of a failure the person has been told. */
  sendMedia(media: OutgoingMedia): Promise<MediaSendResult>;
  /** Those that are loaded, oldest first. */
  getMessages(): readonly DisplayMessage[];
  /** Scrolls to a loaded message and lets it flash. */
  locate(messageId: string): void;
  /** Draws a sheet or a dialog over the room until it calls `close`. */
  present(draw: (close: () => void) => ReactNode): void;
  /** Closes what is open below the input. */
  closePanel(): void;
}

export const RoomContext = createContext<Room | null>(null);

/** Null where messages are only looked at. */
export const useRoom = () => use(RoomContext);
