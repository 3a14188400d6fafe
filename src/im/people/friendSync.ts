/** Brings the whole friend list from the server into the database, and from there into the store. */

import { ownUserId } from '../../auth/ownUser';
import { coalesced } from '../../core/async/coalesced';
import { logWarn } from '../../core/log';
import { customerDAO, type FriendRow, friendDAO, sqliteService } from '../../storage';
import { type FriendItem, friendApi } from './friendApi';
import { type Friend, friendAnswers, friendFromRow, useFriendStore } from './friendStore';

const PAGE_SIZE = 500;
const MAX_PAGES = 20;

/**
 * Resolves to whether the list is now as the server has it. Never rejects: without the server, what
 * is there stays.
 */
export const refreshFriends = coalesced(async (): Promise<boolean> => {
  const userId = ownUserId();
  try {
    return userId !== '' && (await refresh(userId));
  } catch (error) {
    logWarn('[friendSync] refresh friends failed:', error);
    return false;
  }
});

export const refreshFriendApplyCount = coalesced(async (): Promise<void> => {
  const userId = ownUserId();
  const count = await friendApi.getFriendApplyCount();
  if (ownUserId() === userId) useFriendStore.getState().setFriendApplyCount(count);
});

/** For the start of a session: the tab's badge and the first names don't wait for the connection. */
export function preloadFriends(): void {
  refreshFriendApplyCount().catch(error => logWarn('[friendSync] Request count failed:', error));
  if (useFriendStore.getState().friends.length === 0) void refreshFriends();
}

/** For screens that are about to show friends. */
export const ensureFriendsFresh = refreshFriends;

async function refresh(userId: string): Promise<boolean> {
  await sqliteService.ensureOpen();
  const show = (stored: StoredFriends | undefined) => {
    if (!stored || ownUserId() !== userId) return false;
    useFriendStore.getState().setFriends(stored.friends, stored.customers);
    return true;
  };
  if (useFriendStore.getState().friends.length === 0) {
    await friendAnswers.take(() => readStored(userId), show);
  }
  const isFresh = await friendAnswers.take(() => fetchAndStore(userId), show);
  if (isFresh) useFriendStore.getState().setNeedsRefresh(false);
  return isFresh;
}

/** Undefined when the server gives no list, or when it came for somebody who has signed out. */
async function fetchAndStore(userId: string): Promise<StoredFriends | undefined> {
  const list = await fetchAll();
  if (!list || ownUserId() !== userId) return undefined;
  await friendDAO.batchInsertOrUpdate(list.items.map(item => rowOf(userId, item)));
  if (list.isComplete) {
    await friendDAO.deleteAllBut(
      userId,
      list.items.map(item => item.friendId),
    );
  }
  return readStored(userId);
}

interface StoredFriends {
  friends: Friend[];
  customers: Friend[];
}

/** A `customer_status`. */
const ONLY_CUSTOMER = 2;

async function readStored(userId: string): Promise<StoredFriends> {
  const friends = await friendDAO.getAllFriends(userId);
  const customers = await customerDAO.getCustomers(userId);
  return {
    friends: friends.map(friendFromRow),
    customers: customers.filter(row => row.customer_status === ONLY_CUSTOMER).map(friendFromRow),
  };
}

/** Undefined when the server gives no list. */
async function fetchAll(): Promise<{ items: FriendItem[]; isComplete: boolean } | undefined> {
  const items: FriendItem[] = [];
  let count = 0;
  for (let pageNo = 1; pageNo <= MAX_PAGES; pageNo += 1) {
    const { data, total } = await friendApi.getFriendPage({ pageNo, pageSize: PAGE_SIZE });
    if (!data && pageNo === 1) return undefined;
    if (!data) break;
    items.push(...data);
    count = total;
    // Shorter pages than was asked for are no sign of the end where the server tells how many there are.
    if (data.length === 0 || (total > 0 ? items.length >= total : data.length < PAGE_SIZE)) break;
  }
  return { items, isComplete: items.length === count };
}

/** The server doesn't list these. */
type Unlisted = 'id' | 'message' | 'description' | 'in_black_list' | 'deleted' | 'relate_id';
type Listed = Exclude<keyof FriendRow, Unlisted | 'created_at' | 'updated_at'>;

/** Every refresh writes whole rows: a column that is forgotten here would be emptied by it. */
const rowOf = (userId: string, item: FriendItem) =>
  ({
    user_id: userId,
    friend_id: item.friendId,
    name: item.nickname,
    nickname: item.nickname,
    avatar: item.avatar,
    phone: item.phone,
    signature: item.signature,
    remark: item.remark,
    status: item.status,
    star_mark: item.starMark,
    role_id: item.roleId,
    customer_status: item.customerStatus,
    tenant_id: item.tenantId,
  }) satisfies Record<Listed, unknown>;
