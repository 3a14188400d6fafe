/** Groups and their members as the app holds them, and how server and database write them. */
import { asFields, asNumber, asText } from '../../core/read';
import type { GroupRow } from '../../storage';

/** Flags are 1 or 0. Times are the server's texts. */
export interface Group {
  id: string;
  groupName: string;
  /** User id. */
  owner: string;
  announcement?: string;
  isPublic?: number;
  /** Joining needs the consent of the owner or an administrator. */
  approval?: number;
  allowInvites?: number;
  /** Only the owner and administrators may write. */
  forbidden?: number;
  memberCount?: number;
  maxUsers?: number;
  avatar?: string;
  createdAt?: string;
  updatedAt?: string;
  createUser?: string;
  createTime?: string;
  deleted?: number;
  organizationId?: string;
  inside?: number;
  invitePermission?: number;
}

export interface GroupMember {
  userId: string;
  id?: string;
  groupId?: string;
  status?: number;
  /** 1 for an administrator. */
  administrator?: number;
  /** The member's name in this group. */
  remarkName?: string;
  invited?: string;
  reason?: string;
  createdAt?: string;
  userNickname?: string;
  userAvatar?: string;
  isOwner?: boolean;
  /** A `UserRoleEnum`. */
  roleId?: number;
  /** Missing in a member that a push has brought: `isApplicationBotUser` knows it of all. */
  isApplicationBot?: boolean;
}

export const nameInGroup = ({ remarkName, userNickname, userId }: GroupMember) =>
  remarkName || userNickname || userId;

type Read = (value: unknown) => string | number | boolean | undefined;

/** An empty text is a value here: that is how an announcement is taken back. */
const text: Read = value => (value === '' ? '' : asText(value));
const flag: Read = value => (typeof value === 'boolean' ? value : undefined);

/** How the server's value of each field is read, and the field's column. */
const GROUP: Readonly<Record<keyof Group, readonly [Read, keyof GroupRow]>> = {
  id: [asText, 'id'],
  groupName: [text, 'group_name'],
  owner: [text, 'owner'],
  announcement: [text, 'announcement'],
  isPublic: [asNumber, 'is_public'],
  approval: [asNumber, 'approval'],
  allowInvites: [asNumber, 'allow_invites'],
  forbidden: [asNumber, 'forbidden'],
  memberCount: [asNumber, 'member_count'],
  maxUsers: [asNumber, 'max_users'],
  avatar: [text, 'avatar'],
  createdAt: [text, 'created_at'],
  updatedAt: [text, 'updated_at'],
  createUser: [text, 'create_user'],
  createTime: [text, 'create_time'],
  deleted: [asNumber, 'deleted'],
  organizationId: [text, 'organization_id'],
  inside: [asNumber, 'inside'],
  invitePermission: [asNumber, 'invite_permission'],
};

const MEMBER: Readonly<Record<Exclude<keyof GroupMember, 'isApplicationBot'>, Read>> = {
  userId: asText,
  id: asText,
  groupId: asText,
  status: asNumber,
  administrator: asNumber,
  remarkName: text,
  invited: text,
  reason: text,
  createdAt: text,
  userNickname: text,
  userAvatar: text,
  isOwner: flag,
  roleId: asNumber,
};

/** The fields that the server gives, and no others. */
export const readGroupPatch = (value: unknown) =>
  present(
    Object.entries(GROUP).map(([field, [read]]) => [field, read(asFields(value)[field])]),
  ) as Partial<Group>;

/** Undefined without an id. */
export function readGroup(value: unknown): Group | undefined {
  const { id, ...fields } = readGroupPatch(value);
  return id === undefined ? undefined : { groupName: '', owner: '', ...fields, id };
}

/** Undefined without a user. */
export function readGroupMember(value: unknown): GroupMember | undefined {
  const { userId, ...fields } = present(
    Object.entries(MEMBER).map(([field, read]) => [field, read(asFields(value)[field])]),
  ) as Partial<GroupMember>;
  return userId === undefined ? undefined : { ...fields, userId };
}

export const groupFromRow = (row: GroupRow): Group => ({
  groupName: '',
  owner: '',
  ...(present(
    Object.entries(GROUP).map(([field, [, column]]) => [field, row[column] ?? undefined]),
  ) as Partial<Group>),
  id: row.id,
});

/** The columns of the fields that are given. */
export const groupToRow = (group: Partial<Group>) =>
  present(
    Object.entries(GROUP).map(([field, [, column]]) => [column, group[field as keyof Group]]),
  ) as Partial<GroupRow>;

export const memberToRow = (groupId: string, member: GroupMember) => ({
  group_id: groupId,
  user_id: member.userId,
  status: member.status,
  administrator: member.administrator,
  remark_name: member.remarkName,
  invited: member.invited,
  reason: member.reason,
  created_at: member.createdAt,
});

/** A record without the fields that have no value, so that it can be laid over another. */
const present = (fields: [string, unknown][]) =>
  Object.fromEntries(fields.filter(([, value]) => value !== undefined));
