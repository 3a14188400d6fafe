/** The lists of a tenant in the query cache. Each request speaks for the tenant of its key. */

import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { getCloudTenantId } from '../auth/workspace/cloudTenant';
import { queryClient } from '../core/query/queryClient';
import { useRefetchOnFocus } from '../core/query/useRefetchOnFocus';
import { type CloudDocumentApi, type CloudListParams, cloudApiOf } from './cloudDocumentApi';
import { useCloudTenant } from './store';

type Ask<Result> = (api: CloudDocumentApi) => Promise<Result>;

export const cloudDocumentKeys = {
  root: (tenantId: string | null) => ['cloudDocument', tenantId],
};

/** Colleagues change these lists too: what is cached shows at once, and is asked for again. */
const ALWAYS_STALE = { staleTime: 0 };

export function useCloudQuery<Data>(key: readonly unknown[], ask: Ask<Data>) {
  const tenantId = useCloudTenant();
  return useQuery({
    queryKey: [...cloudDocumentKeys.root(tenantId), ...key],
    queryFn: () => ask(cloudApiOf(tenantId)),
    enabled: tenantId !== null,
    ...ALWAYS_STALE,
  });
}

export const useCloudSpaces = () => useCloudQuery(['spaces'], api => api.getSpaces());

export const useCloudKnowledgeBases = () =>
  useCloudQuery(['knowledgeBases'], api => api.getKnowledgeBases());

export type NodeSource = 'search' | 'recent' | 'favorites' | 'recycleBin';

/** Page by page, for a `QueryList`. Coming back to the screen asks again. */
export function useCloudNodes(source: NodeSource, params: CloudListParams & { pageSize: number }) {
  const tenantId = useCloudTenant();
  const query = useInfiniteQuery({
    queryKey: [...cloudDocumentKeys.root(tenantId), source, params],
    queryFn: ({ pageParam: pageNo }) => cloudApiOf(tenantId)[source]({ ...params, pageNo }),
    initialPageParam: 1,
    getNextPageParam: ({ total }, { length }) =>
      length * params.pageSize < total ? length + 1 : undefined,
    // The matches of the last keyword stay until the next have come.
    placeholderData: (former, query) => (query?.queryKey[1] === tenantId ? former : undefined),
    enabled: tenantId !== null,
    ...ALWAYS_STALE,
  });
  const { refetch } = query;
  useRefetchOnFocus(refetch);
  return query;
}

/** Resolves once the lists on screen show the change. That they fail to is no failure of it. */
export async function changeCloud<Result>(change: Ask<Result>): Promise<Result> {
  const tenantId = getCloudTenantId();
  const result = await change(cloudApiOf(tenantId));
  await queryClient.invalidateQueries({ queryKey: cloudDocumentKeys.root(tenantId) });
  return result;
}
