/** What members may do with a group, by their role. */

import { extractPureUserId } from '../../src/core/ids';
import { asFields, asInteger, asList, asText } from '../../src/core/read';
import { MINUTE } from '../../src/core/time/durations';
import { TypeuEnum } from '../../src/im/connection/protocol';
import { isApplicationBotUser } from '../../src/im/people/bots';
import type { Context } from '../context';
import { friendshipsOf } from '../friends/friendships';
import type { Command, Handlers } from '../im/connection/commands';
import { isClosed, isPersona } from '../people/people';
import { dailyAllowance } from '../records/allowance';
import { Refusal } from '../replies';
import { type Group, groupsOf, MANAGERS, type Role, readGroupChanges } from './groups';
import { membershipOf } from './membership';

const FOREVER = Number.MAX_SAFE_INTEGER;
/** Minutes: ten years. */
const LONGEST_MUTE = 10 * 365 * 24 * 60;
/** Each member is brought in unasked, and has the conversation even when the group is dissolved. */
const DAILY_FOUNDINGS = 50;
/** Groups into which one person may bring another. */
const MOST_SHARED = 300;

export function groupHandlers(context: Context): Handlers {
  const { im, now } = context;
  const friendships = friendshipsOf(context);
  const groups = groupsOf(context);
  const membership = membershipOf(context);
  const foundings = dailyAllowance(context, 'group_foundings', DAILY_FOUNDINGS);
  const { admit, apply, decide, expel, found, knock, names, note } = membership;

  /** The group that a command names; refused unless the sender has one of the roles in it. */
  const groupFor = ({ userId, fields }: Command, allowed?: readonly Role[]) =>
    groups.enter(asText(fields.groupId) ?? '', userId, allowed);

  function memberOf(group: Group, value: unknown): string {
    const userId = extractPureUserId(asText(value));
    if (!groups.roleIn(group, userId)) throw new Refusal('404', '对方不在该群聊中');
    return userId;
  }

  /** Each once: everybody in the group is told of each. */
  const membersNamed = (group: Group, values: unknown) => [
    ...new Set(asList(values).map(value => memberOf(group, value))),
  ];

  function personOf(group: Group, value: unknown): string {
    const userId = memberOf(group, value);
    if (isApplicationBotUser(userId)) throw new Refusal('403', '不能对机器人进行此操作');
    return userId;
  }

  function friendsOf(userId: string, value: unknown): string[] {
    const ids = [...new Set(asList(value).map(id => extractPureUserId(asText(id))))];
    const others = ids.filter(id => id !== userId);
    if (others.some(id => !friendships.areFriends(userId, id))) {
      throw new Refusal('403', '只能邀请自己的好友');
    }
    if (others.some(id => isPersona(context.accounts.byId(id)))) {
      throw new Refusal('403', '虚拟人格和 AI 助手不能加入群聊');
    }
    friendships.refuseWhoIsBlocked(userId, others);
    const closed = others.filter(id => isClosed(context.accounts.byId(id)));
    if (closed.length > 0) throw new Refusal('403', `${names(closed)}的账号已注销`);
    const crowded = others.filter(id => groups.countBrought(id, userId) >= MOST_SHARED);
    if (crowded.length > 0) throw new Refusal('403', `你已邀请${names(crowded)}加入过多群聊`);
    return others;
  }

  function create({ userId, fields }: Command): void {
    const wanted = asFields(fields.group);
    const name = asText(wanted.groupName)?.trim();
    if (!name) throw new Refusal('400', '群名不能为空');
    const members = friendsOf(userId, wanted.members);
    const settings = readGroupChanges(wanted);
    if (!foundings.take(userId)) throw new Refusal('403', '今天创建的群聊过多，请明天再试');
    found({ name, owner: userId, members, settings });
  }

  function modify(command: Command): void {
    const { id, ...wanted } = asFields(command.fields.group);
    const group = groupFor({ ...command, fields: { groupId: id } }, MANAGERS);
    const changes = readGroupChanges(wanted);
    if (String(changes.groupName).trim() === '') throw new Refusal('400', '群名不能为空');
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
    const users = membersNamed(group, command.fields.usernames);
    for (const id of users) {
      const role = groups.roleIn(group, id);
      if (role === 'owner') throw new Refusal('403', '不能移除群主');
      if (role !== 'member' && group.role !== 'owner') {
        throw new Refusal('403', '仅群主可移除管理员');
      }
      if (isApplicationBotUser(id) && group.role !== 'owner')
        throw new Refusal('403', '仅群主可移除机器人');
    }
    expel(group, users, command.userId);
  }

  const dissolve = (command: Command) => membership.dissolve(groupFor(command, ['owner']));

  function quit(command: Command): void {
    const group = groupFor(command);
    if (group.role === 'owner') throw new Refusal('403', '群主请先转让群主或解散群');
    membership.quit(group, command.userId);
  }

  const setAdministrator = (on: boolean) => (command: Command) => {
    const group = groupFor(command, on ? MANAGERS : ['owner']);
    const userId = personOf(group, command.fields.username);
    groups.setAdministrator(group.id, userId, on);
    im.send(groups.memberIds(group.id), command.typeu, {
      groupId: BigInt(group.id),
      to: userId,
      userId,
    });
  };

  function changeOwner(command: Command): void {
    const group = groupFor(command, ['owner']);
    membership.handOver(group, personOf(group, command.fields.to));
  }

  /** `muteTime` counts minutes; without one the mute lasts until it is lifted. */
  const mute = (on: boolean) => (command: Command) => {
    const group = groupFor(command, MANAGERS);
    const muteTime = asInteger(command.fields.muteTime ?? 0, 0, LONGEST_MUTE);
    if (muteTime === undefined) throw new Refusal('400', '禁言时长无效');
    for (const userId of membersNamed(group, command.fields.usernames)) {
      if (groups.roleIn(group, userId) !== 'member') throw new Refusal('403', '不能禁言群管理员');
      const until = muteTime ? now() + muteTime * MINUTE : FOREVER;
      groups.setMutedUntil(group.id, userId, on ? until : 0);
      im.send(groups.memberIds(group.id), command.typeu, {
        groupId: BigInt(group.id),
        to: userId,
        userId,
        muteTime,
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
      for (const id of users) apply(group, id, asText(fields.inviteRemark) ?? '');
    } else admit(group, users, { invitedBy: userId });
  }

  function join({ userId, fields }: Command): void {
    const group = groups.find(asText(fields.groupId) ?? '');
    if (!groups.roleIn(group, userId)) knock(group, userId, asText(fields.message) ?? '');
  }

  const answer = (accepted: boolean) => (command: Command) => {
    const group = groupFor(command, MANAGERS);
    const applicant = extractPureUserId(asText(command.fields.applicant));
    decide(group, applicant, { accepted, by: command.userId });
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
    [TypeuEnum.AGREE_JOIN_GROUP]: answer(true),
    [TypeuEnum.REJECT_JOIN_GROUP]: answer(false),
    [TypeuEnum.CHANGE_OWNER]: changeOwner,
    [TypeuEnum.MUTE_USER]: mute(true),
    [TypeuEnum.REMOVE_MUTE_USER]: mute(false),
  };
}
