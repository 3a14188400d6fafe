/** What members may do with a group, by their role. */

import { extractPureUserId } from '../../src/core/ids';
import { MsgTypeCode } from '../../src/core/messages/kinds';
import { asFields, asList, asNumber, asText } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import type { Context } from '../context';
import { friendshipsOf } from '../friends/friendships';
import type { Command, Handlers } from '../im/commands';
import { nameOf } from '../people';
import { Refusal } from '../replies';
import { type Group, groupsOf, type Role, readGroupChanges } from './groups';

const MANAGERS: readonly Role[] = ['owner', 'administrator'];
const MINUTE = 60_000;
const FOREVER = Number.MAX_SAFE_INTEGER;

export function groupHandlers(context: Context): Handlers {
  const { accounts, im, now } = context;
  const friendships = friendshipsOf(context);
  const groups = groupsOf(context);
  const names = (ids: readonly string[]) => ids.map(id => nameOf(accounts, id)).join('、');

  /** A line in the conversation, between the messages. */
  const note = (groupId: string, from: string, content: string) =>
    void im.post({ from, to: { groupId }, kind: MsgTypeCode.action, content });

  /** The group that a command names; refused unless the sender has one of the roles in it. */
  function groupFor(
    { userId, fields }: Command,
    allowed?: readonly Role[],
  ): Group & { role: Role } {
    const group = groups.find(asText(fields.groupId) ?? '');
    const role = groups.roleIn(group, userId);
    if (!role) throw new Refusal('403', '你不在该群聊中');
    if (allowed && !allowed.includes(role)) throw new Refusal('403', '没有权限进行此操作');
    return { ...group, role };
  }

  function memberOf(group: Group, value: unknown): string {
    const userId = extractPureUserId(asText(value));
    if (!groups.roleIn(group, userId)) throw new Refusal('404', '对方不在该群聊中');
    return userId;
  }

  function friendsOf(userId: string, value: unknown): string[] {
    const ids = [...new Set(asList(value).map(id => extractPureUserId(asText(id))))];
    const others = ids.filter(id => id !== userId);
    if (others.some(id => !friendships.areFriends(userId, id))) {
      throw new Refusal('403', '只能邀请自己的好友');
    }
    return others;
  }

  function add(group: Group, userIds: readonly string[], invitedBy = ''): void {
    const before = groups.memberIds(group.id);
    const added = userIds.filter(id => !before.includes(id));
    if (before.length + added.length > group.maxUsers) throw new Refusal('403', '群成员已满');
    if (added.length === 0) return;
    for (const id of added) groups.addMember(group.id, id, invitedBy);
    const members = added.map(userId => ({
      ...{ userId, groupId: BigInt(group.id), status: 1, administrator: 0 },
      userNickname: nameOf(accounts, userId),
    }));
    const line = invitedBy
      ? `${names([invitedBy])}邀请${names(added)}加入了群聊`
      : `${names(added)}加入了群聊`;
    im.send(before, TypeuEnum.INVITE_TO_GROUP, {
      groupId: BigInt(group.id),
      users: added,
      members,
    });
    // With a text it tells newcomers that there is a group to load.
    im.send(added, TypeuEnum.INVITE_TO_GROUP, { groupId: BigInt(group.id), msgContent: line });
    note(group.id, invitedBy || (added[0] ?? ''), line);
  }

  function create({ userId, fields }: Command): void {
    const wanted = asFields(fields.group);
    const name = asText(wanted.groupName)?.trim();
    if (!name) throw new Refusal('400', '群名不能为空');
    const members = friendsOf(userId, wanted.members);
    const id = groups.create(name, userId);
    groups.change(id, readGroupChanges(wanted));
    for (const member of [userId, ...members]) groups.addMember(id, member, userId);
    im.send([userId, ...members], TypeuEnum.CREATE_GROUP, {
      group: { id: BigInt(id), groupName: name },
    });
    note(id, userId, `${names([userId])}邀请${names(members)}加入了群聊`);
  }

  function modify(command: Command): void {
    const { id, ...wanted } = asFields(command.fields.group);
    const group = groupFor({ ...command, fields: { groupId: id } }, MANAGERS);
    const changes = readGroupChanges(wanted);
    groups.change(group.id, changes);
    im.send(groups.memberIds(group.id), TypeuEnum.MODIFY_GROUP, {
      group: { ...changes, id: BigInt(group.id) },
    });
    if (changes.groupName) {
      note(group.id, command.userId, `${names([command.userId])}修改群名为“${changes.groupName}”`);
    }
  }

  function remove(command: Command): void {
    const group = groupFor(command, MANAGERS);
    const users = asList(command.fields.usernames).map(id => memberOf(group, id));
    for (const id of users) {
      const role = groups.roleIn(group, id);
      if (role === 'owner') throw new Refusal('403', '不能移除群主');
      if (role !== 'member' && group.role !== 'owner') {
        throw new Refusal('403', '仅群主可移除管理员');
      }
    }
    // Said while they are still there, so that they know why.
    note(group.id, command.userId, `${names([command.userId])}将${names(users)}移出了群聊`);
    const told = groups.memberIds(group.id);
    for (const id of users) groups.removeMember(group.id, id);
    im.send(told, TypeuEnum.REMOVE_SINGLE_GROUP_MEMBER, { groupId: BigInt(group.id), users });
  }

  function dissolve(command: Command): void {
    const group = groupFor(command, ['owner']);
    note(group.id, command.userId, '群主解散了群聊');
    const told = groups.memberIds(group.id);
    groups.dissolve(group.id);
    im.send(told, TypeuEnum.DISSOLVE_GROUP, { groupId: BigInt(group.id) });
  }

  function quit(command: Command): void {
    const { id, role } = groupFor(command);
    if (role === 'owner') throw new Refusal('403', '群主请先转让群主或解散群');
    const { userId } = command;
    const told = groups.memberIds(id);
    groups.removeMember(id, userId);
    im.hide(userId, { groupId: id });
    im.send(told, TypeuEnum.QUIT_GROUP, { groupId: BigInt(id), userId });
  }

  const setAdministrator = (on: boolean) => (command: Command) => {
    const group = groupFor(command, on ? MANAGERS : ['owner']);
    const userId = memberOf(group, command.fields.username);
    groups.setAdministrator(group.id, userId, on);
    im.send(groups.memberIds(group.id), command.typeu, {
      ...{ groupId: BigInt(group.id), to: userId, userId },
    });
  };

  function changeOwner(command: Command): void {
    const group = groupFor(command, ['owner']);
    const userId = memberOf(group, command.fields.to);
    groups.setOwner(group.id, userId);
    im.send(groups.memberIds(group.id), TypeuEnum.CHANGE_OWNER, {
      ...{ groupId: BigInt(group.id), to: userId, userId },
    });
    note(group.id, command.userId, `${names([userId])}已成为新群主`);
  }

  /** `muteTime` counts minutes; without one the mute lasts until it is lifted. */
  const mute = (on: boolean) => (command: Command) => {
    const group = groupFor(command, MANAGERS);
    const muteTime = asNumber(command.fields.muteTime);
    for (const value of asList(command.fields.usernames)) {
      const userId = memberOf(group, value);
      if (groups.roleIn(group, userId) !== 'member') throw new Refusal('403', '不能禁言群管理员');
      const until = muteTime ? now() + muteTime * MINUTE : FOREVER;
      groups.setMutedUntil(group.id, userId, on ? until : 0);
      im.send(groups.memberIds(group.id), command.typeu, {
        ...{ groupId: BigInt(group.id), to: userId, userId, muteTime },
      });
    }
  };

  function invite(command: Command): void {
    const group = groupFor(command);
    const { userId, fields } = command;
    if (group.role === 'member' && !group.allowInvites) {
      throw new Refusal('403', '群主已关闭成员邀请');
    }
    const users = friendsOf(userId, fields.users);
    if (group.role === 'member' && group.approval) {
      for (const id of users) request(group, id, asText(fields.inviteRemark) ?? '');
    } else add(group, users, userId);
  }

  function join({ userId, fields }: Command): void {
    const group = groups.find(asText(fields.groupId) ?? '');
    if (groups.roleIn(group, userId)) return;
    if (group.approval) request(group, userId, asText(fields.message) ?? '');
    else add(group, [userId]);
  }

  function request(group: Group, userId: string, message: string): void {
    groups.requestToJoin(group.id, userId, message);
    const managers = groups.memberIds(group.id).filter(id => groups.roleIn(group, id) !== 'member');
    im.send(managers, TypeuEnum.JOIN_GROUP, { groupId: BigInt(group.id), userId, message });
  }

  const decide = (accepted: boolean) => (command: Command) => {
    const group = groupFor(command, MANAGERS);
    const applicant = extractPureUserId(asText(command.fields.applicant));
    if (!groups.settleRequest(group.id, applicant)) {
      throw new Refusal('404', '该申请不存在或已处理');
    }
    if (accepted) add(group, [applicant]);
    im.send([applicant], command.typeu, { groupId: BigInt(group.id) });
  };

  return {
    [TypeuEnum.CREATE_GROUP]: create,
    [TypeuEnum.MODIFY_GROUP]: modify,
    [TypeuEnum.REMOVE_SINGLE_GROUP_MEMBER]: remove,
    [TypeuEnum.DISSOLVE_GROUP]: dissolve,
    [TypeuEnum.QUIT_GROUP]: quit,
    [TypeuEnum.SET_ADMIN]: setAdministrator(true),
    [TypeuEnum.REMOVE_ADMIN]: setAdministrator(false),
    [TypeuEnum.INVITE_TO_GROUP]: invite,
    [TypeuEnum.JOIN_GROUP]: join,
    [TypeuEnum.AGREE_JOIN_GROUP]: decide(true),
    [TypeuEnum.REJECT_JOIN_GROUP]: decide(false),
    [TypeuEnum.CHANGE_OWNER]: changeOwner,
    [TypeuEnum.MUTE_USER]: mute(true),
    [TypeuEnum.REMOVE_MUTE_USER]: mute(false),
  };
}
