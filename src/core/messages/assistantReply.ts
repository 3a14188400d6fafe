/** Carries what the assistant has drafted into the chat room in front. */
import { Emitter } from '../async/emitter';

const drafts = new Emitter<{ draft: [text: string] }>();

export const subscribeAssistantReply = (listener: (text: string) => void) =>
  drafts.on('draft', listener);

/** False when the text is blank or nobody can take it. */
export const insertAssistantReply = (text: string): boolean =>
  text.trim() !== '' && drafts.listenerCount('draft') > 0 && drafts.emit('draft', text);
