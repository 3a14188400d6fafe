/** The friend service of the main server. */

import { http, oneOrNone } from '../../auth/http/http';
import { compareDecimal } from '../../core/ids';
import { asFields, asList, asNumber, asText, asTexts } from '../../core/read';

/** One friend as the server lists them. Texts that it doesn't have are ''. */
export type FriendItem = ReturnType<typeof readFriend>;
export type FriendApply = ReturnType<typeof readApply>;
export type FoundUser = ReturnType<typeof readFoundUser>;
export type FriendBasicProfile = ReturnType<typeof readProfile>;

export const friendApi = {
  /** By phone number or account. */
  searchFriend: async (keyword: string): Promise<FoundUser | null> =>
    oneOrNone(await http.get('/friend/searchFriend', { params: { keyword } }), readFoundUser),

  getFriendByPhone: async (phone: string): Promise<FoundUser | null> =>
    oneOrNone(await http.get('/friend/getFriendByPhone', { params: { phone } }), readFoundUser),

  /** The person that a QR code's hash id names. */
  getUserByHashId: async (hashid: string): Promise<FoundUser | null> =>
    oneOrNone(await http.get('/friend/getUserByHashId', { params: { hashid } }), readFoundUser),

  getFriendBasicProfile: (username: string) => getProfile({ username }),
  getFriendBasicProfileByPhone: (phone: string) => getProfile({ phone }),

  /** How many requests wait for the user's answer. */
  getFriendApplyCount: async (): Promise<number> =>
    asNumber(await http.get('/friend/getFriendApplyCount')) ?? 0,

  async getFriendApplyPage({ pageNo = 1, pageSize = 20, keyword = '' } = {}) {
    const body = { pageNo, pageSize, keyword };
    const page = asFields(await http.post('/friend/getFriendApplyPage', body));
    // The newest first, however the server orders them.
    return {
      data: asList(page.data)
        .map(readApply)
        .sort((one, other) => compareDecimal(other.id, one.id)),
    };
  },

  /** `data` is undefined when the answer is no page. */
  async getFriendPage({ pageNo = 1, pageSize = 100, keyword }: FriendPageRequest = {}) {
    const body = { pageNo, pageSize, keyword: keyword || undefined };
    const page = asFields(await http.post('/friend/getFriendPage', body));
    return {
      data: Array.isArray(page.data) ? page.data.map(readFriend) : undefined,
      total: asNumber(page.total) ?? 0,
    };
  },

  async editFriendRemark(friendId: string, remark: string): Promise<void> {
    await http.post('/friend/editFriendRemark', { friendId, remark });
  },

  async editFriendStarTag(friendId: string, starMark: 0 | 1): Promise<void> {
    await http.get('/friend/editFriendStarTag', { params: { friendId, starMark } });
  },
};

/** The user's own, by tenant. */
export const CUSTOMERS = ['customers'];
export const PROFILES = ['userProfile'];
export const profileQuery = (userId: string) => ({
  queryKey: [...PROFILES, userId],
  queryFn: () => friendApi.getFriendBasicProfile(userId),
});

interface FriendPageRequest {
  pageNo?: number;
  pageSize?: number;
  keyword?: string;
}

async function getProfile(
  who: { username: string } | { phone: string },
): Promise<FriendBasicProfile | null> {
  const params = { ...who, channelId: 1 };
  return oneOrNone(await http.get('/friend/getFriendBasicProfile', { params }), readProfile);
}

const readFoundUser = (value: unknown) =>
  asTexts(value, 'username', 'nickname', 'phone', 'avatar', 'realName', 'account');

function readProfile(value: unknown) {
  const { isFriend, isBlocked, roleId } = asFields(value);
  return {
    ...asTexts(
      value,
      'id',
      'username',
      'nickname',
      'realName',
      'avatar',
      'account',
      'city',
      'signature',
    ),
    /** Undefined when the server doesn't say. */
    isFriend: typeof isFriend === 'boolean' ? isFriend : undefined,
    /** By the user. It outlasts the friendship. */
    isBlocked: isBlocked === true,
    /** A `UserRoleEnum`. */
    roleId: asNumber(roleId),
  };
}

function readApply(value: unknown) {
  const { userId, friendId, status, customerStatus } = asFields(value);
  return {
    ...asTexts(value, 'id', 'remark', 'nickname', 'avatar', 'message', 'createdAt', 'companyName'),
    userId: asText(userId) ?? asText(friendId) ?? '',
    status: asNumber(status),
    customerStatus: asNumber(customerStatus),
  };
}

function readFriend(value: unknown) {
  const { status, starMark, customerStatus, tenantId, roleId } = asFields(value);
  return {
    ...asTexts(
      value,
      'id',
      'friendId',
      'username',
      'nickname',
      'avatar',
      'phone',
      'signature',
      'remark',
      'createdAt',
    ),
    /** 1 is normal, anything else blocked. */
    status: asNumber(status),
    starMark: asNumber(starMark),
    /** 1 friend and customer, 2 only a customer. */
    customerStatus: asNumber(customerStatus),
    roleId: asNumber(roleId),
    tenantId: asText(tenantId),
  };
}
