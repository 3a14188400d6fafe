import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import { toContacts } from '../../people/sections';
import { useCloudQuery } from '../queries';
import type { CloudPermissionEntry } from '../records';
import { useCloudTenant } from '../store';

/**
 * The company's members or departments, since nobody knows their ids by heart. Names repeat, so each
 * comes with a phone number or with the department above. Empty in the personal workspace, and while
 * they haven't come: an id can still be typed.
 */
export function useSubjects(type: CloudPermissionEntry['subjectType']) {
  const tenantId = useCloudTenant() ?? '';
  const subjects = useCloudQuery(['subjects', type], async () => {
    if (tenantId.startsWith('-')) return [];
    if (type === 'DEPARTMENT') {
      const departments = await enterpriseApi.getDepartments(tenantId);
      return departments.map(({ id, name, pid }) => {
        const above = departments.find(department => department.id === pid);
        return { value: id, label: name, description: above?.name ?? '' };
      });
    }
    const members = await enterpriseApi.getMembers(tenantId);
    return toContacts(members.filter(({ resigned }) => !resigned)).map(
      ({ person: { userId, name, phone } }) => ({ value: userId, label: name, description: phone }),
    );
  });
  const choices = subjects.data ?? [];
  const nameOf = (id: string) => {
    const { label, description } = choices.find(({ value }) => value === id) ?? {};
    return [label, description].filter(Boolean).join(' · ') || undefined;
  };
  return { choices, nameOf };
}
