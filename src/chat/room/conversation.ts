/** What the chat room decides from what is known of its conversation. */
import type { Group, GroupMember } from '../../im/groups/groupStore';
import { roleOf } from '../../im/groups/role';
import type { Peer } from '../../im/messages/peer';
import { getBotDisplayName, isBotSession } from '../../im/people/bots';
import type { Friend } from '../../im/people/friendStore';

export interface RoomParams {
  peer: Peer;
  /** As the opener knows the conversation. */
  name: string;
  /** The fingerprint of a message to show first. */
  openAt?: string;
}

export function titleOf(
  { peer, name }: Pick<RoomParams, 'peer' | 'name'>,
  known: { friend?: Friend; group?: Group; memberCount: number },
): string {
  const { friend, group, memberCount } = known;
  if (!peer.isGroup) {
    return getBotDisplayName(peer.id) || friend?.remark || friend?.nickname || name;
  }
  const title = name || group?.groupName || '群聊';
  return memberCount > 0 ? `${title}(${memberCount})` : title;
}

/** While everybody in a group is muted, its owner and administrators go on writing. */
export function isMuted(
  group: Group | undefined,
  members: readonly GroupMember[],
  ownId: string,
): boolean {
  return group?.forbidden === 1 && roleOf(ownId, group, members) === 'member';
}

type BottomBar = 'selection' | 'none' | 'outside' | 'muted' | 'input';

export function bottomBarOf(room: {
  peer: Peer;
  isSelecting: boolean;
  isMuted: boolean;
  /** The group has been dissolved, or the user is no longer in it. */
  isOutsider: boolean;
}): BottomBar {
  if (room.isSelecting) return 'selection';
  if (!room.peer.isGroup && isBotSession(room.peer.id)) return 'none';
  if (room.isOutsider) return 'outside';
  return room.isMuted ? 'muted' : 'input';
}
