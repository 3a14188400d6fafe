/** The department tree, read level by level from the two flat lists. */
import type { Department, EnterpriseMember } from '../../im/organizations/records';

export interface Level {
  id: string;
  name: string;
}

export const ROOT: Level = { id: '0', name: '全部' };

/** The root has every member; a department has its own, without those of the ones below it. */
export function contentOf(
  levelId: string,
  departments: readonly Department[],
  members: readonly EnterpriseMember[],
) {
  const counts = new Map<string, number>();
  for (const { departmentId } of members) {
    counts.set(departmentId, (counts.get(departmentId) ?? 0) + 1);
  }
  return {
    departments: departments
      .filter(({ pid }) => (pid || ROOT.id) === levelId)
      .map(department => ({ ...department, memberCount: counts.get(department.id) ?? 0 })),
    members: members.filter(({ departmentId }) => levelId === ROOT.id || departmentId === levelId),
  };
}

export type LevelContent = ReturnType<typeof contentOf>;

/** The owner, and administrators who haven't left. */
export const isManager = (
  userId: string,
  ownerId: string | undefined,
  members: readonly EnterpriseMember[],
) =>
  userId !== '' &&
  (userId === ownerId ||
    members.some(member => member.userId === userId && member.administrator && !member.resigned));
