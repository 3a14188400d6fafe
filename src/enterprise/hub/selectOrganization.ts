import { useAuthStore } from '../../auth/authStore';
import { logWarn } from '../../core/log';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import type { MyOrganization } from '../../im/organizations/records';
import { enterpriseOrg, enterTenant } from '../enterpriseOrg';

/** Finds the organisation to administer and remembers it; the session follows meanwhile. */
export async function selectOrganization(): Promise<MyOrganization | undefined> {
  const asker = useAuthStore.getState().user?.id;
  const page = await enterpriseApi.getMyOrganizationPage(1, 50).catch(error => {
    logWarn('[ManageEnterprise] 获取组织列表失败', error);
  });
  const session = useAuthStore.getState();
  if (!page || session.user?.id !== asker) return undefined;
  const chosen = chooseOrganization(page.data, session.workspace);
  if (!chosen?.organizationId) return undefined;
  enterpriseOrg.setOrg(chosen.organizationId, chosen.name);
  void enterTenant(chosen.organizationId);
  return chosen;
}

export function chooseOrganization<Candidate extends { organizationId: string }>(
  candidates: readonly Candidate[],
  { tenantId, companyId }: { tenantId: string | null; companyId: string | null },
): Candidate | undefined {
  const withId = (id: string | null) => candidates.find(one => one.organizationId === id);
  const only = candidates.length === 1 ? candidates[0] : undefined;
  return withId(tenantId) ?? withId(companyId) ?? only;
}
