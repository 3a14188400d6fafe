import { useAuthStore } from '../../auth/authStore';
import { logAndThrow } from '../../core/log';
import { enterpriseApi } from '../../im/organizations/enterpriseApi';
import type { MyOrganization } from '../../im/organizations/records';
import { enterpriseOrg, enterTenant } from '../enterpriseOrg';

/**
 * Finds the organisation to administer and remembers it; the session follows meanwhile. Null where
 * the user has to choose first.
 */
export async function selectOrganization(): Promise<MyOrganization | null> {
  const asker = useAuthStore.getState().user?.id;
  const page = await enterpriseApi
    .getMyOrganizationPage(1, 50)
    .catch(logAndThrow('[ManageEnterprise] 获取组织列表失败'));
  const session = useAuthStore.getState();
  if (session.user?.id !== asker) return null;
  const chosen = chooseOrganization(page.data, session.workspace);
  if (!chosen?.organizationId) return null;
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
