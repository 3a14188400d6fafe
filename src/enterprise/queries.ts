import { queryOptions } from '@tanstack/react-query';
import { logAndThrow } from '../core/log';
import { queryClient } from '../core/query/queryClient';
import { enterpriseApi } from '../im/organizations/enterpriseApi';
import { NO_ORGANIZATION } from './enterpriseOrg';

type Cached = 'departments' | 'department' | 'members' | 'organization';

/** Shows at once what an earlier visit has read, and asks anew: colleagues change it too. */
const cached =
  <Data>(kind: Cached, fetch: (id: string) => Promise<Data>) =>
  (id: string) =>
    queryOptions({
      queryKey: ['enterprise', kind, id],
      queryFn: () => fetch(id),
      enabled: id !== NO_ORGANIZATION,
      staleTime: 0,
    });

export const departmentsQuery = cached('departments', id => enterpriseApi.getDepartments(id));
export const departmentQuery = cached('department', id => enterpriseApi.getDepartmentDetail(id));
export const membersQuery = cached('members', id => enterpriseApi.getMembers(id));
export const organizationQuery = cached('organization', id =>
  enterpriseApi.getOrganizationDetail(id),
);

/** Has these read again, of every organisation. Never rejects. */
export const invalidate = (...kinds: Cached[]) =>
  Promise.all(kinds.map(kind => queryClient.invalidateQueries({ queryKey: ['enterprise', kind] })));

/** Read anew at each opening of its screen, and not again behind the back of who is editing it. */
export const FOR_ONE_VISIT = { gcTime: 0, staleTime: Number.POSITIVE_INFINITY };

export const visitQuery = <Data>(
  name: string,
  organizationId: string,
  fetch: (organizationId: string) => Promise<Data>,
) =>
  queryOptions({
    queryKey: ['enterprise', 'visit', name, organizationId],
    queryFn: () => fetch(organizationId),
    ...FOR_ONE_VISIT,
  });

/** For what depends on who works there now. */
export const currentMembersQuery = (organizationId: string, failureLine: string) =>
  visitQuery('members', organizationId, id =>
    enterpriseApi.getMembers(id).catch(logAndThrow(failureLine)),
  );
