/** The ways from a room into a call. */
import { ownUserId } from '../../../auth/ownUser';
import { explain } from '../../../core/errors';
import { navigateToCall, rememberRoute } from '../../../core/navigation/navigation';
import { useGroupStore } from '../../../im/groups/groupStore';
import { loadGroupMembers } from '../../../im/groups/groupSync';
import { nameInGroup } from '../../../im/groups/groups';
import { isApplicationBotUser } from '../../../im/people/bots';
import { findFriend } from '../../../im/people/friendStore';
import { CallTypeModal } from '../../../people/CallTypeModal';
import { showToast, withNotice } from '../../../ui';
import type { Room } from '../../roomContext';

/** A group is rung at once; for a person the user chooses between voice and video. */
export function offerCall(room: Room): void {
  if (room.peer.isGroup) {
    callGroup(room).catch(error => showToast(explain(error, '获取群成员失败')));
    return;
  }
  room.present(close => (
    <CallTypeModal
      visible
      onCancel={close}
      onSelect={callType => {
        close();
        callPerson(room, callType);
      }}
    />
  ));
}

export function callPerson({ peer, title }: Room, callType: 'audio' | 'video'): void {
  navigateToCall({
    remoteUserId: peer.id,
    remoteUserName: title,
    remoteUserAvatar: findFriend(peer.id)?.avatar,
    callType,
    callMode: 'single',
  });
}

async function callGroup({ peer: { id: groupId }, title }: Room): Promise<void> {
  const isStillHere = rememberRoute();
  const known = useGroupStore.getState().groupMembers[groupId] ?? [];
  const members = known.length > 1 ? known : await withNotice(loadGroupMembers(groupId));
  // Whoever has left the room meanwhile no longer wants to ring everybody.
  if (!isStillHere()) return;
  const others = members.filter(
    ({ userId, roleId }) => userId !== ownUserId() && !isApplicationBotUser(userId, roleId),
  );
  if (others.length === 0) {
    showToast('暂无可邀请成员');
    return;
  }
  navigateToCall({
    remoteUserId: groupId,
    remoteUserName: title,
    callType: 'audio',
    callMode: 'group',
    groupId,
    participantIds: others.map(({ userId }) => userId),
    participantNames: others.map(nameInGroup),
  });
}
