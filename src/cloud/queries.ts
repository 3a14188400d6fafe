/** The lists of a tenant in the query cache. Each request speaks for the tenant of its key. */

import { useInfiniteQuery, useMutation, useQuery } from '@tanstack/react-query';
import { getCloudTenantId } from '../auth/workspace/cloudTenant';
import { pagedQuery } from '../core/query/pagedQuery';
import { ALWAYS_STALE, queryClient } from '../core/query/queryClient';
import {
  type CloudDocumentApi,
  type CloudListParams,
  type CloudPlace,
  cloudApiOf,
  cloudDocumentApi,
} from './cloudDocumentApi';
import type { CloudNodePage, CloudNodeType } from './records';
import { useCloudTenant } from './store';

type Ask<Result> = (api: CloudDocumentApi) => Promise<Result>;

export type NodeSource = 'search' | 'recent' | 'favorites' | 'recycleBin';

export const cloudDocumentKeys = {
  /** The keys of `useCloudQuery` and of the node lists begin with it. */
  root: (tenantId: string | null) => ['cloudDocument', tenantId],
  context: () => ['cloudDocument', 'context'],
};

export const FOLDER_PAGE = 100;

export const useCloudContext = () =>
  useQuery({ queryKey: cloudDocumentKeys.context(), queryFn: cloudDocumentApi.getContext });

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

export const useCloudList = (source: NodeSource, params: CloudListParams = {}) =>
  useNodePages([source], params, (api, page) => api[source](page));

export const useCloudNodes = (spaceId: string, parentId: string | null) =>
  useCloudList('search', { spaceId, parentId, pageSize: FOLDER_PAGE });

export const useCloudKnowledgeBaseNodes = (id: string, parentId: string | null) =>
  useNodePages(['knowledgeBaseNodes', id], { parentId, pageSize: FOLDER_PAGE }, (api, page) =>
    api.getKnowledgeBaseNodes(id, page),
  );

export const useCloudSearch = (params: CloudListParams) => useCloudList('search', params);
export const useCloudRecent = (params?: CloudListParams) => useCloudList('recent', params);
export const useCloudFavorites = (params?: CloudListParams) => useCloudList('favorites', params);
export const useCloudRecycleBin = (params?: CloudListParams) => useCloudList('recycleBin', params);

/** The server has no list of its own for these: they are among the recent ones. */
export const useCloudShared = useCloudRecent;

/** Resolves once the lists on screen show the change. That they fail to is no failure of it. */
export async function changeCloud<Result>(change: Ask<Result>): Promise<Result> {
  const tenantId = getCloudTenantId();
  const readAgain = () =>
    queryClient.invalidateQueries({ queryKey: cloudDocumentKeys.root(tenantId) });
  const result = await change(cloudApiOf(tenantId)).catch(error => {
    // A colleague was quicker, or only the reply was lost.
    void readAgain();
    throw error;
  });
  await readAgain();
  return result;
}

type NewNode = CloudPlace & { name: string };

export const useCreateCloudFolder = () =>
  useCloudChange((api, node: NewNode & { nodeType: Exclude<CloudNodeType, 'FILE'> }) =>
    api.createFolder(node),
  );

export const useCreateCloudDocument = () =>
  useCloudChange((api, node: NewNode) => api.createFolder({ ...node, nodeType: 'DOCUMENT' }));

/** Refused for a folder with something in it. */
export const useDeleteCloudNode = () =>
  useCloudChange((api, nodeId: string) => api.deleteNode(nodeId));

export const useRestoreCloudNode = () =>
  useCloudChange((api, nodeId: string) => api.restoreNode(nodeId));

export const usePermanentlyDeleteCloudNode = () =>
  useCloudChange((api, nodeId: string) => api.permanentlyDelete(nodeId));

export const useToggleCloudFavorite = () =>
  useCloudChange((api, { nodeId, remove }: { nodeId: string; remove: boolean }) =>
    remove ? api.removeCloudFavorite(nodeId) : api.addCloudFavorite(nodeId),
  );

const useCloudChange = <Argument, Result>(
  change: (api: CloudDocumentApi, argument: Argument) => Promise<Result>,
) =>
  useMutation({
    mutationFn: (argument: Argument) => changeCloud(api => change(api, argument)),
  });

/** Page by page, for a `QueryList`. */
function useNodePages(
  key: readonly string[],
  params: CloudListParams,
  ask: (api: CloudDocumentApi, page: CloudListParams) => Promise<CloudNodePage>,
) {
  const tenantId = useCloudTenant();
  return useInfiniteQuery({
    ...pagedQuery(
      [...cloudDocumentKeys.root(tenantId), ...key, params],
      page => ask(cloudApiOf(tenantId), { ...params, ...page }),
      params.pageSize,
    ),
    // The matches of the last keyword stay until the next have come.
    placeholderData: (former, query) => (query?.queryKey[1] === tenantId ? former : undefined),
    enabled: tenantId !== null,
    ...ALWAYS_STALE,
  });
}
