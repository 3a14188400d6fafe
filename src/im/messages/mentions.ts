import { normalizeMentionUserIds } from '../../core/messages/extra';
import type { Mention, MessageExtra } from '../../core/messages/kinds';

/** What the extra of a message says of the members picked in it: each once, in the order picked. */
export function buildMentionMetadata<Picked extends Mention>(
  picked: readonly Picked[],
): { mentions: Picked[]; to: string[] } {
  const byUser = new Map<string, Picked>();
  for (const member of picked) {
    if (member.userId && !byUser.has(member.userId)) byUser.set(member.userId, member);
  }
  return { mentions: [...byUser.values()], to: [...byUser.keys()] };
}

export const isCurrentUserMentioned = (extra: MessageExtra | undefined, userId: string): boolean =>
  normalizeMentionUserIds(extra?.mentions).includes(userId);
