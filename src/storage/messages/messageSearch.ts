/** Finding messages on this device. Recalled messages are never found: nobody may read them again. */

import { MsgTypeCode } from '../../core/messages/kinds';
import { among } from '../database/bulk';
import type { MessageRow } from '../database/schema';
import {
  allOf,
  anyOf,
  type Condition,
  condition,
  inChat,
  inGroup,
  NEWEST_FIRST,
  OLDEST_FIRST,
  readMessages,
} from './messageRows';
import { contains, type DocumentType, FILE_SIZE, hasLink, isDocument } from './searchedText';

/** Narrows a search over all conversations. */
interface SearchOptions {
  /** The signed-in user: what other accounts wrote on this device stays hidden. */
  userId: string;
  /** Only this group; null finds nothing. Goes before `scopeCombineId`. */
  scopeGroupId?: string | null;
  /** Only this one-to-one conversation. */
  scopeCombineId?: string;
  /** First and last send time, as Beijing text "YYYY-MM-DD HH:mm:ss". */
  dateStart?: string;
  dateEnd?: string;
  /** Newest first when left out. Only files are ordered by size. */
  sort?: 'time_desc' | 'time_asc' | 'size_desc';
}

export interface MessageSearchOptions extends SearchOptions {
  sessionType?: 'friend' | 'group';
  /** Numbers of message kinds; none, and no links either, means every kind. */
  msgTypes?: readonly number[];
  /** Texts that hold a web address, as one more kind. */
  links?: boolean;
}

export interface FileSearchOptions extends SearchOptions {
  /** None means every type. */
  docTypes?: readonly DocumentType[];
}

export const messageSearch = {
  searchByKeyword: (combineId: string, keyword: string, page?: number, pageSize?: number) =>
    search([inChat(combineId), contains(keyword)], { page, pageSize }),

  searchByKeywordGroup: (groupId: string, keyword: string, page?: number, pageSize?: number) =>
    search([inGroup(groupId), contains(keyword)], { page, pageSize }),

  searchByType: (combineId: string, types: readonly number[], page?: number, pageSize?: number) =>
    search([inChat(combineId), ofType(types)], { page, pageSize }),

  searchByTypeGroup: (
    groupId: string,
    types: readonly number[],
    page?: number,
    pageSize?: number,
  ) => search([inGroup(groupId), ofType(types)], { page, pageSize }),

  /** Takes the beginning of a Beijing time: "2024-05" is a whole month. Oldest first. */
  searchByDateRange: (combineId: string, prefix: string, page?: number, pageSize = 50) =>
    search([inChat(combineId), during(prefix)], { page, pageSize, order: OLDEST_FIRST }),

  searchByDateRangeGroup: (groupId: string, prefix: string, page?: number, pageSize = 50) =>
    search([inGroup(groupId), during(prefix)], { page, pageSize, order: OLDEST_FIRST }),

  /** An empty keyword finds every message with content. */
  async searchMessagesGlobal(
    keyword: string,
    options: MessageSearchOptions,
    page = 1,
    pageSize = 20,
  ): Promise<MessageRow[]> {
    const { sessionType, msgTypes = [], links, sort } = options;
    const conditions = [contains(keyword), ...within(options)];
    if (sessionType === 'friend') conditions.push(condition('group_id IS NULL'));
    if (sessionType === 'group') conditions.push(condition('group_id IS NOT NULL'));
    if (links) conditions.push(anyOf(hasLink, ofType(msgTypes)));
    else if (msgTypes.length > 0) conditions.push(ofType(msgTypes));
    if (sort === 'time_asc') return search(conditions, { page, pageSize, order: OLDEST_FIRST });
    // Else every hit of ten years is read and sorted for one page, and everybody waits for it.
    const latest = await search([...conditions, IS_AMONG_LATEST], { page, pageSize });
    if (latest.length === pageSize) return latest;
    // The sign keeps SQLite from the index: to follow it through all rows takes twice as long.
    return search(conditions, { page, pageSize, order: `+${NEWEST_FIRST}` });
  },

  /** The name of a file may stand in its content or in its extra. A blank keyword finds all files. */
  searchFilesGlobal(keyword: string, options: FileSearchOptions, page?: number, pageSize?: number) {
    const conditions = [IS_FILE, ...within(options)];
    if (options.docTypes?.length) conditions.push(anyOf(...options.docTypes.map(isDocument)));
    if (keyword.trim()) conditions.push(contains(keyword));
    return search(conditions, { page, pageSize, order: FILE_ORDER[options.sort ?? 'time_desc'] });
  },
};

const search = (
  conditions: readonly Condition[],
  { page = 1, pageSize = 20, order }: { page?: number; pageSize?: number; order?: string },
) => readMessages(allOf(condition('is_recall = 0'), ...conditions), { page, pageSize, order });

/** Of none when there are fewer. */
const IS_AMONG_LATEST = condition(
  `send_time > (SELECT send_time FROM im_message_send ORDER BY send_time DESC LIMIT 1 OFFSET 10000)`,
);

/** Written out, as in its index. */
const IS_FILE = condition(`msg_type = ${MsgTypeCode.file}`);

const ofType = (types: readonly number[]) => condition(among('msg_type'), JSON.stringify(types));

/** "~" comes after everything that a time is written with. */
const during = (prefix: string) => condition('send_time BETWEEN ? AND ?', prefix, `${prefix}~`);

function within(options: SearchOptions): Condition[] {
  const { userId, scopeGroupId, scopeCombineId, dateStart, dateEnd } = options;
  const conditions = [ownedBy(userId)];
  if (scopeGroupId !== undefined) conditions.push(inGroup(scopeGroupId));
  else if (scopeCombineId) conditions.push(inChat(scopeCombineId));
  if (dateStart) conditions.push(condition('send_time >= ?', dateStart));
  if (dateEnd) conditions.push(condition('send_time <= ?', dateEnd));
  return conditions;
}

/**
 * Messages have no owner. A chat's key names both users. Of a group the user has a conversation, or
 * is in it: on a new phone, one that was taken off the list has none.
 */
const ownedBy = (userId: string) =>
  condition(
    `CASE WHEN group_id IS NULL
       THEN INSTR('-' || combine_id || '-', '-' || ? || '-')
       ELSE group_id IN (SELECT group_id FROM session WHERE user_id = ? AND type = 1
         UNION SELECT id FROM im_group) END`,
    userId,
    userId,
  );

const FILE_ORDER = {
  time_desc: NEWEST_FIRST,
  time_asc: OLDEST_FIRST,
  size_desc: `CAST(${FILE_SIZE} AS INTEGER) DESC, rowid DESC`,
};
