/** Carries what the assistant has drafted for a conversation into its room, while that is in front. */
import { Emitter } from '../async/emitter';

/** By the id of the conversation. */
const drafts = new Emitter<Record<string, [text: string]>>();

export const subscribeAssistantReply = (conversationId: string, listener: (text: string) => void) =>
  drafts.on(conversationId, listener);

/** False when the text is blank or nobody can take it. */
export const insertAssistantReply = (conversationId: string, text: string): boolean =>
  text.trim() !== '' &&
  drafts.listenerCount(conversationId) > 0 &&
  drafts.emit(conversationId, text);
