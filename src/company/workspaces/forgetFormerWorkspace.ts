import { useAuthStore } from '../../auth/authStore';
import { queryClient } from '../../core/query/queryClient';

/**
 * Every request speaks for a tenant, whether or not its query's key says so: a switch empties all
 * queries and drops the replies that are still on their way. Returns the function that ends this.
 */
export const forgetFormerWorkspace = () =>
  useAuthStore.subscribe((now, before) => {
    if (now.workspace.tenantId === before.workspace.tenantId || !now.user) return;
    for (const query of queryClient.getQueryCache().getAll()) query.reset();
    // By then the screens have changed their keys, and nothing asks for the former tenant again.
    setTimeout(() => queryClient.refetchQueries({ type: 'active' }, { cancelRefetch: false }));
  });
