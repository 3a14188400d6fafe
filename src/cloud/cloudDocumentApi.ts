/** The requests about spaces, knowledge bases and what lies in them. */
import { http } from '../auth/http/http';
import { getCloudTenantId } from '../auth/workspace/cloudTenant';
import { path } from '../core/path';
import { asList } from '../core/read';
import { FileForm } from '../platform/network/sendFile.types';
import type { CloudUploadFile } from './files/limits';
import type { CloudResourceType } from './kinds';
import {
  type CloudPermissionEntry,
  encodePermissions,
  normalizeContext,
  normalizeDocument,
  normalizeKnowledgeBase,
  normalizeNode,
  normalizeNodePage,
  normalizeShare,
  normalizeSpace,
  normalizeVersion,
  readFilePreview,
} from './records';

/** A folder, or with null the root of a space. */
export interface CloudPlace {
  spaceId: string;
  parentId: string | null;
}

export interface CloudListParams extends Partial<CloudPlace> {
  keyword?: string;
  pageNo?: number;
  pageSize?: number;
}

interface CloudSaveRequest {
  /** The server stores the content only while this is its revision. */
  expectedRevision: string;
  contentJson: string;
  title: string;
}

interface CloudShareRequest {
  /** Empty for none. */
  password: string;
  /** 0 for ever. */
  expireDays: number;
  resourceType: CloudResourceType;
  resourceId: string;
  nodeId: string;
}

export type CloudDocumentApi = ReturnType<typeof createApi>;

/** Speaks for the tenant that is current at the call. */
export const cloudDocumentApi = createApi(getCloudTenantId);

/** For what is kept under a tenant: a switch of companies meanwhile must not change who answers. */
export const cloudApiOf = (tenantId: string | null) => createApi(() => tenantId);

function createApi(tenantOf: () => string | null) {
  const scoped = (params?: object) => {
    const tenantId = tenantOf();
    const headers = tenantId ? { 'X-Tenant-Id': tenantId } : undefined;
    return { params, headers, skipCloudTenant: true };
  };
  const get = (url: string, query?: object) => http.get<unknown>(url, scoped(query));
  const post = (url: string, body?: object, query?: object) =>
    http.post<unknown>(url, body, scoped(query));
  const remove = (url: string) => http.delete<unknown>(url, scoped());
  const list = (url: string) => (params: CloudListParams) =>
    post(url, params).then(normalizeNodePage);

  const ofAnybody = { skipAuth: true, skipCloudTenant: true };

  return {
    getContext: () =>
      http.get('/cloud-doc/context', { skipCloudTenant: true }).then(normalizeContext),

    getSpaces: async () => asList(await get('/cloud-doc/spaces')).map(normalizeSpace),
    /** Creates it when it is missing. */
    ensurePersonalSpace: () => post('/cloud-doc/spaces/personal').then(normalizeSpace),
    createTeamSpace: (request: { name: string }) =>
      post('/cloud-doc/spaces/team', request).then(normalizeSpace),

    /** Also creates documents. With an empty `spaceId` the server chooses the space. */
    createFolder: (request: CloudPlace & { name: string; nodeType: 'FOLDER' | 'DOCUMENT' }) =>
      post('/cloud-doc/nodes/folder', request).then(normalizeNode),
    /** Null is the root of the node's own space. */
    moveNode: (nodeId: string, targetParentId: string | null) =>
      post(path`/cloud-doc/nodes/${nodeId}/move`, { targetParentId }).then(normalizeNode),
    /** Into the recycle bin. */
    deleteNode: (nodeId: string, confirmNonEmpty = false) =>
      post(path`/cloud-doc/nodes/${nodeId}/delete`, undefined, { confirmNonEmpty }),
    restoreNode: (nodeId: string) =>
      post(path`/cloud-doc/nodes/${nodeId}/restore`).then(normalizeNode),
    permanentlyDelete: (nodeId: string) => remove(path`/cloud-doc/recycle-bin/${nodeId}`),
    addCloudFavorite: (nodeId: string) => post(path`/cloud-doc/nodes/${nodeId}/favorite`),
    removeCloudFavorite: (nodeId: string) => remove(path`/cloud-doc/nodes/${nodeId}/favorite`),
    recordAccess: (nodeId: string) => post(path`/cloud-doc/nodes/${nodeId}/access`),

    /** With a place and no keyword it lists that folder. */
    search: list('/cloud-doc/search'),
    recent: list('/cloud-doc/recent'),
    favorites: list('/cloud-doc/favorites'),
    recycleBin: list('/cloud-doc/recycle-bin'),

    getContent: (nodeId: string) =>
      get(path`/cloud-doc/nodes/${nodeId}/content`).then(normalizeDocument),
    saveContent: (nodeId: string, request: CloudSaveRequest) =>
      post(path`/cloud-doc/nodes/${nodeId}/content`, request).then(normalizeDocument),
    getVersions: async (nodeId: string) =>
      asList(await get(path`/cloud-doc/nodes/${nodeId}/versions`)).map(normalizeVersion),
    createVersion: async (nodeId: string, versionName?: string) =>
      normalizeVersion(
        await post(path`/cloud-doc/nodes/${nodeId}/versions`, undefined, { versionName }),
      ),
    restoreVersion: (nodeId: string, versionId: string) =>
      post(path`/cloud-doc/nodes/${nodeId}/versions/${versionId}/restore`).then(normalizeDocument),

    getFilePreview: (nodeId: string) =>
      get(path`/cloud-doc/files/${nodeId}/preview`).then(readFilePreview),
    uploadFiles: (files: CloudUploadFile[], { spaceId, parentId }: CloudPlace) =>
      post(
        '/cloud-doc/files/upload',
        new FileForm(
          ['spaceId', spaceId],
          ['parentId', parentId],
          ...files.map(file => ['files', file] as const),
        ),
      ),
    replaceFile: (nodeId: string, file: CloudUploadFile, expectedRevision?: string) =>
      post(
        path`/cloud-doc/files/${nodeId}/replace`,
        new FileForm(['expectedRevision', expectedRevision], ['file', file]),
      ),

    /** In place of all grants that the node had. */
    replacePermissions: (nodeId: string, request: { permissions: CloudPermissionEntry[] }) =>
      post(path`/cloud-doc/nodes/${nodeId}/permissions`, {
        permissions: encodePermissions(request.permissions),
      }),
    createShare: (nodeId: string, request: CloudShareRequest) =>
      post(path`/cloud-doc/nodes/${nodeId}/share`, request).then(normalizeShare),
    /** Of a whole space or knowledge base. */
    createResourceShare: (request: CloudShareRequest) =>
      post('/cloud-doc/shares', request).then(normalizeShare),
    verifyShare: (token: string, password: string) =>
      http.post<unknown>(path`/public/cloud-doc/share/${token}/verify`, { password }, ofAnybody),
    getPublicContent: (token: string, shareSession: string, nodeId?: string) =>
      http
        .get(path`/public/cloud-doc/share/${token}/content`, {
          ...ofAnybody,
          params: { nodeId },
          headers: { 'X-Cloud-Share-Session': shareSession },
        })
        .then(normalizeNode),

    getKnowledgeBases: async () =>
      asList(await get('/knowledge-bases')).map(normalizeKnowledgeBase),
    getKnowledgeBase: (id: string) =>
      get(path`/knowledge-bases/${id}`).then(normalizeKnowledgeBase),
    createKnowledgeBase: (request: { name: string }) =>
      post('/knowledge-bases', request).then(normalizeKnowledgeBase),
    getKnowledgeBaseNodes: (id: string, params: CloudListParams) =>
      get(path`/knowledge-bases/${id}/nodes`, params).then(normalizeNodePage),
    searchKnowledgeBase: (id: string, keyword: string, params: CloudListParams = {}) =>
      get(path`/knowledge-bases/${id}/search`, { keyword, ...params }).then(normalizeNodePage),
    getKnowledgeComments: (documentId: string) =>
      get(path`/knowledge-bases/documents/${documentId}/comments`),
    createKnowledgeComment: (documentId: string, request: object) =>
      post(path`/knowledge-bases/documents/${documentId}/comments`, request),
    resolveKnowledgeComment: (commentId: string) =>
      post(path`/knowledge-bases/comments/${commentId}/resolve`),
    getKnowledgeReferences: (documentId: string, direction = 'outgoing') =>
      get(path`/knowledge-bases/documents/${documentId}/references`, { direction }),
    createKnowledgeReference: (documentId: string, request: object) =>
      post(path`/knowledge-bases/documents/${documentId}/references`, request),
    getKnowledgeMentions: (documentId: string) =>
      get(path`/knowledge-bases/documents/${documentId}/mentions`),
    createKnowledgeMention: (documentId: string, request: object) =>
      post(path`/knowledge-bases/documents/${documentId}/mentions`, request),
  };
}
