/** A company's departments: a flat list in which each names the one above it. */

import { shared } from '../feature';
import { collection } from '../records/collection';
import { Refusal } from '../replies';

export interface Department {
  id: string;
  tenantId: number;
  name: string;
  parentId: string | null;
  /** An account's id. */
  headId: string | null;
}

export const departmentsOf = shared(({ database }) => {
  const departments = collection<Department>(database, 'departments', { owner: 'tenantId' });

  return {
    ...departments,

    /** Refuses one of another company. */
    require(tenantId: number, id: string): Department {
      const department = departments.get(id);
      if (department?.tenantId !== tenantId) throw new Refusal('000404', '部门不存在');
      return department;
    },

    /** Whoever leaves the company heads nothing in it any more. */
    relieve({ tenantId, userId }: { tenantId: number; userId: string }): void {
      for (const department of departments.of(tenantId)) {
        if (department.headId === userId) departments.put({ ...department, headId: null });
      }
    },
  };
});
