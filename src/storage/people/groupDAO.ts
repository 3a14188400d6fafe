/** The signed-in user's groups and their members. Names and pictures are copied into conversations. */
import { syncEmitter } from '../../core/events';
import type { Queries } from '../../platform/storage/database.types';
import { fromJsonOrDefault, inSlices } from '../database/bulk';
import {
  columnsOf,
  type GroupMemberRow,
  type GroupRow,
  SCHEMA,
  TABLES,
  type TableName,
} from '../database/schema';
import { database, execute } from '../database/sqliteService';
import {
  backfillGroupSessionPresentation,
  refreshGroupSessionPresentation,
} from '../sessions/presentation';

/** A write replaces the whole row: what is left out takes its default. */
export type GroupInput = Pick<GroupRow, 'id'> & Partial<GroupRow>;
export type GroupMemberInput = Pick<GroupMemberRow, 'group_id' | 'user_id'> &
  Partial<GroupMemberRow>;

const GROUPS = `SELECT ${columnsOf(TABLES.IM_GROUP)} FROM im_group`;

export const groupDAO = {
  upsertGroup: (group: GroupInput, announce = true) =>
    storeGroups([group], { present: backfillGroupSessionPresentation, announce }),

  /** For a group whose name or picture changed: its conversations take them over. */
  upsertGroupAndRefreshSession: (group: GroupInput, announce = true) =>
    storeGroups([group], { present: refreshGroupSessionPresentation, announce }),

  batchUpsertGroups: (groups: readonly GroupInput[]) =>
    storeGroups(groups, { present: backfillGroupSessionPresentation, announce: true }),

  /** Also a group that is marked deleted. */
  getGroupById: async (id: string): Promise<GroupRow | null> =>
    database().first(`${GROUPS} WHERE im_group.id = ?`, [id]),

  getAllGroups: async (): Promise<GroupRow[]> =>
    database().all(`${GROUPS} WHERE deleted = 0 ORDER BY updated_at DESC`),

  searchGroupsByKeyword: async (keyword: string): Promise<GroupRow[]> =>
    database().all(
      `${GROUPS} WHERE deleted = 0 AND INSTR(LOWER(group_name), LOWER(?))
       ORDER BY member_count DESC`,
      [keyword],
    ),

  /** With its members. */
  deleteGroup: async (id: string) =>
    database().transaction(async tx => {
      await tx.run('DELETE FROM im_group WHERE id = ?', [id]);
      await tx.run('DELETE FROM im_group_users WHERE group_id = ?', [id]);
    }),

  /** Groups and members. */
  deleteAll: async () =>
    database().transaction(async tx => {
      await tx.run('DELETE FROM im_group');
      await tx.run('DELETE FROM im_group_users');
    }),

  upsertMember: (member: GroupMemberInput): Promise<void> => groupDAO.batchUpsertMembers([member]),

  async batchUpsertMembers(members: readonly GroupMemberInput[]): Promise<void> {
    const now = new Date().toISOString();
    await inSlices(members, json => database().run(STORE_MEMBERS, [json, now]));
  },

  /** Administrators first, then by the time they joined. */
  getMembersByGroup: async (groupId: string): Promise<GroupMemberRow[]> =>
    database().all(
      `SELECT ${columnsOf(TABLES.IM_GROUP_USERS)} FROM im_group_users WHERE group_id = ?
       ORDER BY administrator DESC, created_at`,
      [groupId],
    ),

  deleteMember: (groupId: string, userId: string) =>
    execute('DELETE FROM im_group_users WHERE group_id = ? AND user_id = ?', groupId, userId),

  updateMemberAdmin: (groupId: string, userId: string, administrator: 0 | 1) =>
    execute(
      'UPDATE im_group_users SET administrator = ? WHERE group_id = ? AND user_id = ?',
      administrator,
      groupId,
      userId,
    ),

  deleteMembersByGroup: (groupId: string) =>
    execute('DELETE FROM im_group_users WHERE group_id = ?', groupId),
};

async function storeGroups(
  groups: readonly GroupInput[],
  options: {
    present: (tx: Queries, groupIds: readonly string[]) => Promise<void>;
    announce: boolean;
  },
): Promise<void> {
  if (groups.length === 0) return;
  const now = new Date().toISOString();
  await inSlices(groups, (json, slice) =>
    database().transaction(async tx => {
      await tx.run(STORE_GROUPS, [json, now]);
      await options.present(
        tx,
        slice.map(group => group.id),
      );
    }),
  );
  if (options.announce) syncEmitter.emit('sessionsChanged');
}

const STORE_GROUPS = replaceRows(TABLES.IM_GROUP, Object.keys(SCHEMA.im_group.columns));
const STORE_MEMBERS = replaceRows(
  TABLES.IM_GROUP_USERS,
  Object.keys(SCHEMA.im_group_users.columns).filter(column => column !== 'id'),
);

/** Takes the rows as JSON, and the time for those without one. */
function replaceRows(table: TableName, columns: readonly string[]): string {
  const values = columns.map(column =>
    column === 'created_at' || column === 'updated_at'
      ? `COALESCE(value ->> '${column}', ?2)`
      : fromJsonOrDefault(table, column),
  );
  return `INSERT OR REPLACE INTO ${table} (${columns.join(', ')})
    SELECT ${values.join(', ')} FROM json_each(?1)`;
}
