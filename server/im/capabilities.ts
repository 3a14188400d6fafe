import { createChat } from './chat';
import { createConversations } from './conversations';
import { createFriendships } from './friendships';
import { createGroups } from './groups';
import type { ImContext } from './imContext';

export type Capabilities = ReturnType<typeof createCapabilities>;

/** Who knows whom, and what they write to each other. */
export function createCapabilities(context: ImContext) {
  const { database, nextId, now } = context;
  const friendships = createFriendships(database, nextId, now);
  const groups = createGroups(database, nextId, now);
  const conversations = createConversations(context);
  const chat = createChat(context, { groups, conversations });
  return { friendships, groups, conversations, chat };
}
