import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import { useCloudQuery } from '../queries';
import type { CloudPermissionEntry } from '../records';
import { useCloudTenant } from '../store';

/**
 * The company's members or departments, since nobody knows their ids by heart. Empty in the
 * personal workspace, and while they haven't come: an id can still be typed.
 */
export function useSubjects(type: CloudPermissionEntry['subjectType']) {
  const tenantId = useCloudTenant() ?? '';
  const subjects = useCloudQuery(['subjects', type], async () => {
    if (tenantId.startsWith('-')) return [];
    if (type === 'DEPARTMENT') {
      const departments = await enterpriseApi.getDepartments(tenantId);
      return departments.map(({ id, name }) => ({ value: id, label: name }));
    }
    const members = await enterpriseApi.getMembers(tenantId);
    return members
      .filter(({ resigned }) => !resigned)
      .map(({ userId, name }) => ({ value: userId, label: name }));
  });
  const choices = subjects.data ?? [];
  return { choices, nameOf: (id: string) => choices.find(({ value }) => value === id)?.label };
}
