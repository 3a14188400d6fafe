/** How people come into a group and leave it, and what the others hear of it. */
import { LONGEST_SQUARE_TEXT } from '../../src/circle/square/records';
import { MsgTypeCode } from '../../src/core/messages/kinds';
import { TypeuEnum } from '../../src/im/connection/protocol';
import { listingsOf } from '../circle/square/listings';
import type { Account } from '../context';
import { shared } from '../feature';
import { friendshipsOf } from '../friends/friendships';
import { MOST_PICTURES, nameOf, pictureOf } from '../people/people';
import { Refusal } from '../replies';
import { type Group, type GroupChanges, groupsOf } from './groups';
import { describeMember } from './members';

const MOST_NAMED = 20;

export const membershipOf = shared(context => {
  const { accounts, im } = context;
  const groups = groupsOf(context);
  const listings = listingsOf(context);
  /** Of hundreds the first ones: everybody in the group has to scroll past them. */
  function names(ids: readonly string[]): string {
    const first = ids.slice(0, MOST_NAMED).map(id => nameOf(accounts, id));
    return first.join('、') + (ids.length > MOST_NAMED ? `等 ${ids.length} 人` : '');
  }

  /** A line in the conversation, between the messages. */
  const note = (groupId: string, from: string, content: string) =>
    void im.post({ from, to: { groupId }, kind: MsgTypeCode.action, content });

  function tellManagers(group: Group, typeu: TypeuEnum, payload: object): void {
    const managers = groups.memberIds(group.id).filter(id => groups.roleIn(group, id) !== 'member');
    im.send(managers, typeu, { groupId: BigInt(group.id), ...payload });
  }

  const membership = {
    names,
    note,

    /** Returns the new group's id. */
    found({ name, owner, members, settings = {}, line }: Founding): string {
      const id = groups.create(name, owner);
      groups.change(id, { avatar: pictureOf(accounts, [owner, ...members]), ...settings });
      refuseBeyondSize(groups.find(id), 1, members.length);
      for (const member of [owner, ...members]) groups.addMember(id, member, owner);
      im.send([owner, ...members], TypeuEnum.CREATE_GROUP, {
        group: { id: BigInt(id), groupName: name },
      });
      note(id, owner, line ?? `${names([owner])}邀请${names(members)}加入了群聊`);
      return id;
    },

    /** Those who are in already are passed over. */
    admit(
      group: Group,
      userIds: readonly string[],
      { invitedBy = '', approvedBy = '' } = {},
    ): void {
      const before = groups.memberIds(group.id);
      const added = userIds.filter(id => !groups.roleIn(group, id));
      if (added.length === 0) return;
      refuseBeyondSize(group, before.length, added.length);
      for (const id of added) groups.addMember(group.id, id, invitedBy);
      const line = invitedBy
        ? `${names([invitedBy])}邀请${names(added)}加入了群聊`
        : `${names(added)}加入了群聊`;
      const groupId = BigInt(group.id);
      const members = added.map(id => describeMember(accounts, group.id, id));
      im.send(before, TypeuEnum.INVITE_TO_GROUP, { groupId, users: added, members });
      // With a text it tells newcomers that there is a group to load.
      im.send(added, TypeuEnum.INVITE_TO_GROUP, { groupId, msgContent: line });
      note(group.id, invitedBy || approvedBy || (added[0] ?? ''), line);
    },

    expel(group: Group, users: readonly string[], by: string): void {
      // Said while they are still there, so that they know why.
      note(group.id, by, `${names([by])}将${names(users)}移出了群聊`);
      const told = groups.memberIds(group.id);
      for (const id of users) groups.removeMember(group.id, id, { isExpelled: true });
      im.send(told, TypeuEnum.REMOVE_SINGLE_GROUP_MEMBER, { groupId: BigInt(group.id), users });
    },

    quit({ id }: Group, userId: string): void {
      const told = groups.memberIds(id);
      groups.removeMember(id, userId);
      im.hide(userId, { groupId: id });
      im.send(told, TypeuEnum.QUIT_GROUP, { groupId: BigInt(id), userId });
    },

    handOver({ id, owner }: Group, userId: string): void {
      groups.setOwner(id, userId);
      im.send(groups.memberIds(id), TypeuEnum.CHANGE_OWNER, {
        groupId: BigInt(id),
        to: userId,
        userId,
      });
      note(id, owner, `${names([userId])}已成为新群主`);
    },

    dissolve({ id, owner }: Group): void {
      note(id, owner, '群主解散了群聊');
      const told = groups.memberIds(id);
      groups.dissolve(id);
      im.send(told, TypeuEnum.DISSOLVE_GROUP, { groupId: BigInt(id) });
    },

    /** Groups without a picture of their own show their members'. */
    renewPicture({ id, avatar }: Account, before: Account): void {
      if (avatar === before.avatar) return;
      for (const groupId of groups.joinedBy(id)) {
        const pictures = groups.looks(groupId).avatar.split(',');
        const at = pictures.length > 1 ? pictures.indexOf(before.avatar) : -1;
        if (at < 0) continue;
        pictures[at] = avatar;
        // An address may have commas in it: the list must not grow with each change.
        groups.change(groupId, { avatar: pictures.slice(0, MOST_PICTURES).join(',') });
      }
    },

    /** For an account that closes: no group is left with an owner who is nobody. */
    quitAll(userId: string): void {
      for (const group of groups.joinedBy(userId).map(groups.find)) {
        const owner = group.owner === userId ? groups.heirOf(group) : group.owner;
        if (owner && owner !== group.owner) membership.handOver(group, owner);
        if (owner) membership.quit(group, userId);
        else membership.dissolve(group);
      }
    },

    /** False when this person has applied already: it stands in the managers' list. */
    apply(group: Group, userId: string, reason: string): boolean {
      const message = [...reason].slice(0, LONGEST_SQUARE_TEXT).join('');
      const isNew = groups.requestToJoin(group.id, userId, message);
      if (isNew) tellManagers(group, TypeuEnum.JOIN_GROUP, { userId, message });
      return isNew;
    },

    /** Somebody wants in of their own accord: they walk in, or apply. */
    knock(group: Group, userId: string, message: string): void {
      friendshipsOf(context).refuseWhoIsBlocked(userId, [group.owner]);
      if (listings.mayWalkIn(group, userId)) {
        membership.admit(group, [userId]);
        listings.noteJoined(group.id, userId);
      } else if (membership.apply(group, userId, message)) {
        listings.count(group.id, 'applyCount');
      }
    },

    decide(group: Group, applicant: string, { accepted, by }: Decision): void {
      if (!groups.settleRequest(group.id, applicant)) {
        throw new Refusal('404', '该申请不存在或已处理');
      }
      if (accepted) {
        membership.admit(group, [applicant], { approvedBy: by });
        listings.noteJoined(group.id, applicant);
      }
      const typeu = accepted ? TypeuEnum.AGREE_JOIN_GROUP : TypeuEnum.REJECT_JOIN_GROUP;
      tellManagers(group, typeu, { userId: applicant });
      im.send([applicant], typeu, { groupId: BigInt(group.id) });
    },
  };
  return membership;
});

interface Decision {
  accepted: boolean;
  by: string;
}

interface Founding {
  name: string;
  owner: string;
  /** Without the owner. */
  members: readonly string[];
  settings?: GroupChanges;
  /** The first line of the conversation. */
  line?: string;
}

function refuseBeyondSize({ maxUsers }: Group, size: number, added: number): void {
  const room = maxUsers - size;
  if (added <= room) return;
  throw new Refusal(
    '403',
    room > 0 ? `群聊最多 ${maxUsers} 人，还能加入 ${room} 人` : '群成员已满',
  );
}
