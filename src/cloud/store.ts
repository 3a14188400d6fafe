/** Whose documents are shown, and where in them the person is. The tenant follows the sign-in. */
import { create } from 'zustand';
import { useAuthStore } from '../auth/authStore';
import { getCloudTenantId } from '../auth/workspace/cloudTenant';

interface CloudBreadcrumb {
  id: string;
  name: string;
}

interface CloudSelection {
  currentTenantId: string | null;
  currentSpaceId: string | null;
  currentParentId: string | null;
  /** From the root of the space down to the current folder. */
  breadcrumbs: readonly CloudBreadcrumb[];
  selectTenant(tenantId: string | null): void;
  selectSpace(spaceId: string): void;
  enterFolder(id: string, name: string): void;
  setBreadcrumbs(breadcrumbs: readonly CloudBreadcrumb[]): void;
  resetNodeSelection(): void;
}

const AT_ROOT = { currentParentId: null, breadcrumbs: [] };

export const useCloudDocumentStore = create<CloudSelection>()((set, get) => ({
  currentTenantId: getCloudTenantId(),
  currentSpaceId: null,
  ...AT_ROOT,
  selectTenant: currentTenantId => set({ currentTenantId, currentSpaceId: null, ...AT_ROOT }),
  selectSpace: currentSpaceId => set({ currentSpaceId, ...AT_ROOT }),
  enterFolder: (id, name) => get().setBreadcrumbs([...get().breadcrumbs, { id, name }]),
  setBreadcrumbs: breadcrumbs =>
    set({ breadcrumbs, currentParentId: breadcrumbs.at(-1)?.id ?? null }),
  resetNodeSelection: () => set(AT_ROOT),
}));

useAuthStore.subscribe(() => {
  const { currentTenantId, selectTenant } = useCloudDocumentStore.getState();
  const tenantId = getCloudTenantId();
  if (tenantId !== currentTenantId) selectTenant(tenantId);
});

export const useCloudTenant = () => useCloudDocumentStore(state => state.currentTenantId);
