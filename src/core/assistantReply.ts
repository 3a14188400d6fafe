/** Carries what the assistant has drafted into the chat room in front. */
const listeners = new Set<(text: string) => void>();

export function subscribeAssistantReply(listener: (text: string) => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** False when the text is blank or nobody can take it. */
export function insertAssistantReply(text: string): boolean {
  if (text.trim() === '' || listeners.size === 0) return false;
  for (const listener of listeners) listener(text);
  return true;
}
