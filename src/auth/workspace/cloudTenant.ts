/** The tenant that a request speaks for: the current company's, else the user's personal one. */
import { useAuthStore } from '../authStore';

/** A personal tenant is the user's number with a minus sign. */
export function resolveCloudTenantId(
  tenantId: string | null | undefined,
  userId: string | null | undefined,
): string | null {
  const company = tenantId?.trim();
  if (company) return company;
  const user = userId?.trim() ?? '';
  return /^[1-9]\d*$/.test(user) ? `-${user}` : null;
}

export function getCloudTenantId(): string | null {
  const { workspace, user } = useAuthStore.getState();
  return resolveCloudTenantId(workspace.tenantId, user?.id);
}
