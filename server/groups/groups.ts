/** Groups with their members, roles and mutes. */

import { asText, type Fields } from '../../src/core/read';
import { LONGEST_ANNOUNCEMENT } from '../../src/core/textLimits';
import { shared } from '../feature';
import { checkAvatar, checkName } from '../people/looks';
import { collection } from '../records/collection';
import { Refusal } from '../replies';
import { SCHEMA } from './schema';

export interface Group {
  id: string;
  name: string;
  owner: string;
  avatar: string;
  announcement: string;
  isPublic: boolean;
  approval: boolean;
  allowInvites: boolean;
  forbidden: boolean;
  maxUsers: number;
}

type Looks = Pick<Group, 'name' | 'avatar'>;

export type Role = 'owner' | 'administrator' | 'member';
export const MANAGERS: readonly Role[] = ['owner', 'administrator'];
export type Groups = ReturnType<typeof groupsOf>;

/** What a group's managers may change, and the column that holds it. */
const CHANGEABLE = {
  groupName: 'name',
  announcement: 'announcement',
  avatar: 'avatar',
  isPublic: 'is_public',
  approval: 'approval',
  allowInvites: 'allow_invites',
  forbidden: 'forbidden',
} as const;

export type GroupChanges = Partial<Record<keyof typeof CHANGEABLE, string | number>>;

/** A group's first name is made of three people's. */
const LONGEST_NAME = 200;

/** What a phone may set: texts for names, 0 or 1 for switches. */
export function readGroupChanges(wanted: Fields): GroupChanges {
  const { groupName, announcement, avatar, ...rest } = wanted;
  checkName(asText(groupName) ?? '', LONGEST_NAME);
  if ((asText(announcement) ?? '').length > LONGEST_ANNOUNCEMENT) {
    throw new Refusal('400', `群公告最多 ${LONGEST_ANNOUNCEMENT} 字`);
  }
  if (isText(avatar) && avatar !== '') checkAvatar(avatar);
  const switches = ['isPublic', 'approval', 'allowInvites', 'forbidden'] as const;
  return Object.fromEntries([
    ...Object.entries({ groupName, announcement, avatar }).filter(([, text]) => isText(text)),
    ...switches.filter(name => rest[name] !== undefined).map(name => [name, rest[name] ? 1 : 0]),
  ]);
}

const isText = (value: unknown) => typeof value === 'string';

type LeaveListener = (groupId: string, userId: string) => void;

export const groupsOf = shared(({ database, nextId, now }) => {
  database.exec(SCHEMA);
  /** By group and person, of those who are not in it: what it was like when they left. */
  const memories = collection<Looks & { id: string }>(database, 'im_left_groups');
  const leaveListeners: LeaveListener[] = [];
  const one = database.prepare('SELECT * FROM im_group WHERE id = ?');
  const insertGroup = database.prepare(
    'INSERT INTO im_group (id, name, owner, created_at, updated_at) VALUES (?, ?, ?, ?4, ?4)',
  );
  const changeOne = Object.fromEntries(
    Object.entries(CHANGEABLE).map(([field, column]) => [
      field,
      database.prepare(`UPDATE im_group SET ${column} = ?, updated_at = ? WHERE id = ?`),
    ]),
  );
  const setOwner = database.prepare('UPDATE im_group SET owner = ?, updated_at = ? WHERE id = ?');
  const memberIds = database.prepare(
    `SELECT user_id FROM im_member WHERE group_id = ? AND user_id NOT GLOB 'appbot_*'`,
  );
  const fellows = database.prepare(
    `SELECT DISTINCT other.user_id FROM im_member own
     JOIN im_member other ON other.group_id = own.group_id WHERE own.user_id = ?`,
  );
  const broughtBy = database.prepare(
    'SELECT count(*) AS count FROM im_member WHERE user_id = ? AND invited_by = ?',
  );
  const joined = database.prepare('SELECT group_id FROM im_member WHERE user_id = ?');
  const heir = database.prepare(
    `SELECT user_id FROM im_member WHERE group_id = ? AND user_id != ? AND user_id NOT GLOB 'appbot_*'
     ORDER BY administrator DESC, id`,
  );
  const member = database.prepare('SELECT * FROM im_member WHERE group_id = ? AND user_id = ?');
  const insertMember = database.prepare(
    `INSERT OR IGNORE INTO im_member (group_id, user_id, id, invited_by, joined_at, muted_until)
     VALUES (?1, ?2, ?3, ?4, ?5, coalesce(
       (SELECT muted_until FROM im_absent_mute WHERE group_id = ?1 AND user_id = ?2), 0))`,
  );
  const keepMute = database.prepare(
    `INSERT OR REPLACE INTO im_absent_mute
     SELECT group_id, user_id, muted_until FROM im_member WHERE group_id = ? AND user_id = ?`,
  );
  const removeMember = database.prepare('DELETE FROM im_member WHERE group_id = ? AND user_id = ?');
  const dissolve = database.prepare('UPDATE im_group SET dissolved = 1 WHERE id = ?');
  const removeMembers = database.prepare('DELETE FROM im_member WHERE group_id = ?');
  const removeRequests = database.prepare('DELETE FROM im_join_request WHERE group_id = ?');
  const insertRequest = database.prepare('INSERT INTO im_join_request VALUES (?, ?, ?, ?)');
  const removeRequest = database.prepare(
    'DELETE FROM im_join_request WHERE group_id = ? AND user_id = ?',
  );
  const requests = database.prepare(
    'SELECT user_id, reason FROM im_join_request WHERE group_id = ? ORDER BY created_at',
  );
  const beginStay = database.prepare(
    'INSERT INTO im_stay (group_id, user_id, from_seq) VALUES (?, ?, ?)',
  );
  const endStay = database.prepare(
    `UPDATE im_stay SET until_seq = ?, expelled = ?
     WHERE group_id = ? AND user_id = ? AND until_seq IS NULL`,
  );
  const stays = database.prepare(
    'SELECT expelled FROM im_stay WHERE group_id = ? AND user_id = ? ORDER BY from_seq DESC',
  );
  const insertHolder = database.prepare('INSERT OR IGNORE INTO im_code_holder VALUES (?, ?)');
  const holder = database.prepare(
    'SELECT 1 FROM im_code_holder WHERE group_id = ? AND user_id = ?',
  );
  const removeHolder = database.prepare(
    'DELETE FROM im_code_holder WHERE group_id = ? AND user_id = ?',
  );
  const setMember = (column: 'administrator' | 'muted_until' | 'remark_name') =>
    database.prepare(`UPDATE im_member SET ${column} = ? WHERE group_id = ? AND user_id = ?`);
  const setAdministrator = setMember('administrator');
  const setRemarkName = setMember('remark_name');
  const setMutedUntil = setMember('muted_until');

  function find(id: string): Group {
    const row = one.get(id);
    if (!row || row.dissolved === 1) throw new Refusal('404', '群聊不存在或已解散');
    return {
      id,
      name: String(row.name),
      owner: String(row.owner),
      avatar: String(row.avatar),
      announcement: String(row.announcement),
      isPublic: row.is_public === 1,
      approval: row.approval === 1,
      allowInvites: row.allow_invites === 1,
      forbidden: row.forbidden === 1,
      maxUsers: Number(row.max_users),
    };
  }

  function roleIn(group: Group, userId: string): Role | undefined {
    const row = member.get(group.id, userId);
    if (!row) return undefined;
    if (group.owner === userId) return 'owner';
    return row.administrator === 1 ? 'administrator' : 'member';
  }

  /** Also once it is dissolved. */
  function looks(id: string): Looks {
    const row = one.get(id);
    return { name: String(row?.name ?? ''), avatar: String(row?.avatar ?? '') };
  }

  function announceLeaving(id: string, userId: string): void {
    for (const listener of leaveListeners) listener(id, userId);
  }

  const idsOfMembers = (id: string): string[] => memberIds.all(id).map(row => String(row.user_id));

  return {
    find,
    roleIn,
    exists: (id: string) => one.get(id)?.dissolved === 0,

    /** The group with this person's role; refused unless they have one of the roles in it. */
    enter(id: string, userId: string, allowed?: readonly Role[]): Group & { role: Role } {
      const group = find(id);
      const role = roleIn(group, userId);
      if (!role) throw new Refusal('403', '你不在该群聊中');
      if (allowed && !allowed.includes(role)) throw new Refusal('403', '没有权限进行此操作');
      return { ...group, role };
    },

    /** The people; bots have no phone to tell. */
    memberIds: idsOfMembers,
    /** Everybody who shares a group with this person. */
    fellowsOf: (userId: string): string[] => fellows.all(userId).map(row => String(row.user_id)),
    /** Into how many groups somebody was brought by that person, and is still there. */
    countBrought: (userId: string, by: string) => Number(broughtBy.get(userId, by)?.count),
    joinedBy: (userId: string): string[] => joined.all(userId).map(row => String(row.group_id)),
    /** Who is next after the owner: an administrator before a member, then whoever came first. */
    heirOf: ({ id, owner }: Group) => asText(heir.get(id, owner)?.user_id),

    looks,
    /** How the group looks in this person's list: whoever has left it hears of no new name. */
    looksTo: (id: string, userId: string): Looks => memories.get(`${id} ${userId}`) ?? looks(id),

    create(name: string, owner: string): string {
      const id = nextId();
      insertGroup.run(id, name, owner, now());
      return id;
    },

    change(id: string, changes: GroupChanges): void {
      for (const [field, value] of Object.entries(changes)) changeOne[field]?.run(value, now(), id);
    },

    dissolve(id: string): void {
      for (const userId of idsOfMembers(id)) announceLeaving(id, userId);
      dissolve.run(id);
      removeMembers.run(id);
      removeRequests.run(id);
    },

    addMember(id: string, userId: string, invitedBy = ''): void {
      const seq = nextId();
      if (insertMember.run(id, userId, seq, invitedBy, now()).changes === 0) return;
      beginStay.run(id, userId, seq);
      memories.remove(`${id} ${userId}`);
      removeRequest.run(id, userId);
    },

    removeMember(id: string, userId: string, { isExpelled = false } = {}): void {
      announceLeaving(id, userId);
      keepMute.run(id, userId);
      memories.put({ id: `${id} ${userId}`, ...looks(id) });
      removeMember.run(id, userId);
      endStay.run(nextId(), Number(isExpelled), id, userId);
      removeHolder.run(id, userId);
    },

    /** Called before somebody leaves, however they do. */
    onLeave(listener: LeaveListener): void {
      leaveListeners.push(listener);
    },

    noteCodeHolder: (id: string, userId: string) => void insertHolder.run(id, userId),

    /** Without a manager's consent. An id can be guessed, so it opens a public group only. */
    mayWalkIn: ({ id, isPublic, approval }: Group, userId: string) =>
      !approval &&
      stays.get(id, userId)?.expelled !== 1 &&
      (isPublic || holder.get(id, userId) !== undefined),

    /** Whether somebody who is in it has been before. */
    hasReturned: (id: string, userId: string) => stays.all(id, userId).length > 1,

    setRemarkName: (id: string, userId: string, name: string) =>
      void setRemarkName.run(name, id, userId),
    setOwner: (id: string, userId: string) => void setOwner.run(userId, now(), id),
    setAdministrator: (id: string, userId: string, on: boolean) =>
      void setAdministrator.run(Number(on), id, userId),
    setMutedUntil: (id: string, userId: string, until: number) =>
      void setMutedUntil.run(until, id, userId),

    /** False when this person's request waits already: then it has the new reason. */
    requestToJoin(id: string, userId: string, reason: string): boolean {
      const isNew = removeRequest.run(id, userId).changes === 0;
      insertRequest.run(id, userId, reason, now());
      return isNew;
    },
    /** The oldest first. */
    requests: (id: string) =>
      requests.all(id).map(row => ({ userId: String(row.user_id), reason: String(row.reason) })),
    /** False when there was none. */
    settleRequest: (id: string, userId: string) => removeRequest.run(id, userId).changes > 0,

    /** Why this person can't write into the group; undefined when they can. */
    refusalToWrite(id: string, userId: string): string | undefined {
      const group = find(id);
      const role = roleIn(group, userId);
      if (!role) return '你不在该群聊中，无法发送消息';
      if (role !== 'member') return undefined;
      if (group.forbidden) return '群主已开启全员禁言';
      const mutedUntil = Number(member.get(id, userId)?.muted_until);
      return mutedUntil > now() ? '你已被禁言' : undefined;
    },
  };
});
