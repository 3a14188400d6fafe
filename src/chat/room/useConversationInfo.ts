import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { ownUserId } from '../../auth/ownUser';
import { isRefusal } from '../../core/errors';
import { logWarn } from '../../core/log';
import { getGlobalTCPManager } from '../../im/connection/coordinator';
import { type GroupMember, useGroupStore } from '../../im/groups/groupStore';
import { loadGroupMembers } from '../../im/groups/groupSync';
import { findContact, useFriendStore } from '../../im/people/friendStore';
import { useGroupLabel } from '../list/conversations';
import { isMuted, type RoomParams, titleOf } from './conversation';

const NOBODY: readonly GroupMember[] = [];

/** What the room says of its conversation, as friends, groups and members change. */
export function useConversationInfo({ peer, name }: Pick<RoomParams, 'peer' | 'name'>) {
  const { id, isGroup } = peer;
  const friend = useFriendStore(state => findContact(state, id));
  const group = useGroupStore(({ groups }) => groups.find(group => group.id === id));
  const members = useGroupStore(({ groupMembers }) => groupMembers[id]);

  // The opener's name for a group holds until the group, or the user's label for it, is another.
  const groupName = useGroupLabel(id) || group?.groupName;
  const [firstName] = useState(groupName);
  const shownName = groupName && groupName !== firstName ? groupName : name;

  const isUnknown = isGroup && members === undefined;
  const isListed = group !== undefined;
  const [isRefused, setIsRefused] = useState(false);
  useFocusEffect(
    useCallback(() => {
      if (!isUnknown) return;
      const load = () => {
        loadGroupMembers(id).catch(error => {
          // Without them the room lacks names only, so nobody is bothered.
          logWarn('[ChatRoom] no group members:', error);
          if (isRefusal(error)) setIsRefused(!isListed);
        });
      };
      load();
      return getGlobalTCPManager().on('loginAck', load);
    }, [isUnknown, isListed, id]),
  );

  return {
    title: titleOf({ peer, name: shownName }, { friend, group, memberCount: 0 }),
    heading: titleOf(
      { peer, name: shownName },
      { friend, group, memberCount: members?.length ?? 0 },
    ),
    isMuted: isGroup && isMuted(group, members ?? NOBODY, ownUserId()),
    // The list alone doesn't tell: just after signing in, or joining, it lacks the group too.
    isOutsider: isRefused && !isListed,
  };
}
