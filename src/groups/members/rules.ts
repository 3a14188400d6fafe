/** What a tap on a member does, by the list's mode and the roles of both. */
import type { GroupRole } from '../../im/groups/role';

export const MEMBER_MODES = ['view', 'remove', 'setAdmin', 'unsetAdmin'] as const;
export type MembersMode = (typeof MEMBER_MODES)[number];

export type Tap = 'open' | 'select' | 'setAdmin' | 'removeAdmin' | { refusal: string };

export function tapOn(
  theirs: GroupRole,
  { mode, role }: { mode: MembersMode; role: GroupRole },
): Tap {
  switch (mode) {
    case 'view':
      return 'open';
    case 'remove':
      if (theirs === 'owner') return { refusal: '不能移除群主' };
      if (theirs === 'admin' && role !== 'owner') return { refusal: '仅群主可移除管理员' };
      return role === 'member' ? { refusal: '仅群主/管理员可移除成员' } : 'select';
    case 'setAdmin':
      if (role === 'member') return { refusal: '仅群主/管理员可设置管理员' };
      if (theirs === 'owner') return { refusal: '该成员是群主' };
      return theirs === 'admin' ? { refusal: '该成员已是管理员' } : 'setAdmin';
    case 'unsetAdmin':
      if (role !== 'owner') return { refusal: '仅群主可撤销管理员' };
      return theirs === 'admin' ? 'removeAdmin' : { refusal: '该成员不是管理员' };
  }
}
