/** The group service of the main server. Changes of groups go over the IM connection instead. */

import { http } from '../../auth/http/http';
import { asFields, asList, asText, asTexts } from '../../core/read';
import { type Group, readGroup, readGroupMember } from './groups';

export const groupApi = {
  async getMyGroupList(): Promise<Group[]> {
    const groups = listIn(await http.get('/group/getMyGroupList'));
    // Taking it for an empty list would remove every group from the device.
    if (!groups) throw new Error('no group list in the answer');
    return groups.flatMap(group => readGroup(group) ?? []);
  },

  /** Pages count from 1, and a short one is the last. */
  async getGroupMember(groupId: string, page = 1, size = 100) {
    const params = { groupId, page, size };
    const members = listIn(await http.get('/group/getGroupMember', { params }));
    if (!members) throw new Error('no member list in the answer');
    return {
      data: members.flatMap(member => readGroupMember(member) ?? []),
      isLast: members.length < size,
    };
  },

  async editGroupRemarkName(body: { groupId: string; remarkName: string }): Promise<void> {
    await http.post('/group/editGroupRemarkName', body);
  },

  getGroupMutePage: (request: { groupId: string; pageNo?: number; pageSize?: number }) =>
    http.post<unknown>('/group/getGroupMutePage', { pageNo: 1, pageSize: 20, ...request }),

  getGroupShareMessage: async (groupId: string) =>
    asTexts(await http.get('/group/getGroupShareMessage', { params: { groupId } }), 'hashId'),

  /** The group that a QR code names; null when the code has expired. */
  async getGroupByHashId(hashId: string): Promise<Pick<Group, 'id' | 'groupName'> | null> {
    const group = asTexts(
      await http.get('/group/getGroupByHashId', { params: { hashId } }),
      'id',
      'groupName',
    );
    return group.id && group.groupName ? group : null;
  },

  async faceToFaceJoin(code: string): Promise<{ matchId: string }> {
    const match = asTexts(await http.post('/group/faceToFace/join', { code }), 'matchId');
    if (!match.matchId) throw new Error('no match in the answer');
    return match;
  },

  faceToFaceStatus: async (matchId: string) =>
    readMatchStatus(await http.get('/group/faceToFace/status', { params: { matchId } })),

  async faceToFaceCancel(matchId: string): Promise<void> {
    await http.post('/group/faceToFace/cancel', { matchId });
  },
};

export type MatchedUser = Record<'userId' | 'nickname' | 'avatar', string>;
export type MatchStatus =
  | { status: 'waiting' }
  | { status: 'matched'; users: MatchedUser[] }
  | { status: 'created'; groupId: string };

function readMatchStatus(value: unknown): MatchStatus {
  const { status, users, groupId: id } = asFields(value);
  const groupId = asText(id);
  if (status === 'created' && groupId) return { status, groupId };
  if (status !== 'matched') return { status: 'waiting' };
  return {
    status,
    users: asList(users).map(user => asTexts(user, 'userId', 'nickname', 'avatar')),
  };
}

/** Some answers wrap their list, some twice. Null stands for an empty one. */
export function listIn(value: unknown): readonly unknown[] | undefined {
  if (Array.isArray(value)) return value;
  if (value === null) return [];
  const { value: inner, list, records, data } = asFields(value);
  const wrapped = [inner, list, records, data].filter(field => field !== undefined);
  let empty: readonly unknown[] | undefined;
  for (const field of wrapped) {
    const found = listIn(field);
    // An object may hold an empty list beside the one that is meant.
    if (found === field || found?.length) return found;
    empty ??= found;
  }
  return empty;
}
