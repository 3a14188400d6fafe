/** The companies that the user can switch to. */
import { useCallback, useEffect, useState } from 'react';
import { type CompanySummary, useAuthStore } from '../../auth/authStore';
import { fetchSaaSToken, fetchSaaSTokenByTenant } from '../../auth/workspace/workspace';
import { logWarn } from '../../core/log';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import type { MyOrganization } from '../../im/organizations/records';

export interface Workspace {
  key: string;
  name: string;
  isCurrent: boolean;
  enter(): Promise<void>;
}

const ALL_ORGANIZATIONS = 200;

export function useWorkspaces() {
  const companies = useAuthStore(state => state.companies);
  const companyId = useAuthStore(state => state.workspace.companyId);
  const [organizations, setOrganizations] = useState<readonly MyOrganization[]>();
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');

  const reload = useCallback(async () => {
    try {
      // The SaaS back end lists companies only to somebody who is in one; the main server to anybody.
      if (useAuthStore.getState().workspace.mode === 'PERSONAL') {
        setOrganizations((await enterpriseApi.getMyOrganizationPage(1, ALL_ORGANIZATIONS)).data);
      } else {
        await fetchSaaSToken({ force: true });
        // From here on the session's own list is the newer one.
        setOrganizations(undefined);
      }
      setState('loaded');
    } catch (error) {
      logWarn('[Company] load organizations failed', error);
      setState('failed');
    }
  }, []);
  useEffect(() => void reload(), [reload]);

  return { workspaces: listWorkspaces(companies, organizations, companyId), state, reload };
}

function listWorkspaces(
  companies: readonly CompanySummary[],
  organizations: readonly MyOrganization[] | undefined,
  currentId: string | null,
): Workspace[] {
  // The two servers number a company differently: only its name tells that it is listed already.
  const missing = organizations?.filter(({ name }) => !companies.some(it => it.name === name));
  // Outside of a company the session's list isn't renewed: it may name one that was left or renamed.
  const known = companies.filter(({ name }) => organizations?.some(it => it.name === name) ?? true);
  return [
    ...known.map(({ id, name }) => ({
      key: `company ${id}`,
      name,
      isCurrent: String(id) === currentId,
      enter: () => fetchSaaSToken({ companyId: String(id) }),
    })),
    ...(missing ?? []).map(({ organizationId, name }) => ({
      key: `tenant ${organizationId}`,
      name,
      isCurrent: false,
      enter: () => fetchSaaSTokenByTenant(organizationId),
    })),
  ];
}
