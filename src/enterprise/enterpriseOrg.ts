/** The organisation that is being administered, and what stands in for it where none was selected. */
import { rememberUser, useAuthStore } from '../auth/authStore';
import { registerSignOutStep } from '../auth/signOut';
import { useCurrentCompany } from '../auth/workspace/currentCompany';
import { fetchSaaSTokenByTenant } from '../auth/workspace/workspace';
import { showAlert } from '../platform/dialogs/alert';

/** The id where no organisation is known: nothing is asked for it. */
export const NO_ORGANIZATION = '0';

/** In memory only, and no screen is drawn again when it changes. */
class EnterpriseOrg {
  orgId: string | null = null;
  orgName: string | null = null;

  setOrg(id: string, name?: string): void {
    this.orgId = id;
    this.orgName = name || null;
  }

  clearOrg(): void {
    this.orgId = null;
    this.orgName = null;
  }
}

export const enterpriseOrg = new EnterpriseOrg();

registerSignOutStep('所选企业', () => enterpriseOrg.clearOrg());

// Whoever works elsewhere now has left what was selected before.
useAuthStore.subscribe(({ workspace: { tenantId } }, before) => {
  const isElsewhere = tenantId !== before.workspace.tenantId && tenantId !== enterpriseOrg.orgId;
  if (isElsewhere) enterpriseOrg.clearOrg();
});

/** The current company, else the first. */
export function useOwnCompany(): { id: string; name: string | undefined } {
  const companyId = useAuthStore(state => state.workspace.companyId);
  const first = useAuthStore(state => state.companies[0]);
  const name = (useCurrentCompany() ?? first)?.name;
  return { id: String(companyId ?? first?.id ?? NO_ORGANIZATION), name };
}

/** The route's, else the one that the hub has selected, else the user's own. */
export function useOrganization(route: { organizationId?: string; organizationName?: string }) {
  const own = useOwnCompany();
  return {
    organizationId: route.organizationId ?? enterpriseOrg.orgId ?? own.id,
    organizationName: route.organizationName ?? enterpriseOrg.orgName ?? own.name ?? '企业通讯录',
  };
}

export const isInTenant = (id: string) => useAuthStore.getState().workspace.tenantId === id;

/** Makes the organisation the session's tenant. Resolves to whether it is; a failure has been told. */
export async function enterTenant(id: string): Promise<boolean> {
  const isSameUser = rememberUser();
  try {
    await fetchSaaSTokenByTenant(id);
  } catch {
    if (isSameUser()) showAlert('提示', '获取企业服务凭证失败，部分企业功能可能不可用');
    return false;
  }
  return isInTenant(id);
}
