/** The group service of the main server. Changes of groups go over the IM connection instead. */

import { http } from '../../auth/http/http';
import { asFields } from '../../core/read';
import { type Group, type GroupMember, readGroup, readGroupMember } from './groups';

export const groupApi = {
  async getMyGroupList(): Promise<Group[]> {
    const groups = listIn(await http.get('/group/getMyGroupList'));
    // Taking it for an empty list would remove every group from the device.
    if (!groups) throw new Error('no group list in the answer');
    return groups.flatMap(group => readGroup(group) ?? []);
  },

  /** Pages count from 1. */
  async getGroupMember(groupId: string, page = 1, size = 100): Promise<GroupMember[]> {
    const params = { groupId, page, size };
    const members = listIn(await http.get('/group/getGroupMember', { params }));
    if (!members) throw new Error('no member list in the answer');
    return members.flatMap(member => readGroupMember(member) ?? []);
  },
};

/** Some answers wrap their list, some twice. */
export function listIn(value: unknown): readonly unknown[] | undefined {
  if (Array.isArray(value)) return value;
  const { value: inner, list, records, data } = asFields(value);
  const wrapped = [inner, list, records, data].filter(field => field !== undefined);
  for (const field of wrapped) {
    const found = listIn(field);
    if (found) return found;
  }
  return undefined;
}
