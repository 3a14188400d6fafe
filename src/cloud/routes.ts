import { type Routes, texts } from '../core/navigation/routes';
import { asOneOf, asText } from '../core/read';
import {
  type CloudListMode,
  type CloudResourceType,
  type CloudSpaceKind,
  LIST_MODES,
  RESOURCE_TYPES,
  SPACE_KINDS,
} from './kinds';

interface Params {
  CloudDocumentHome: undefined;
  CloudSpaceList: { kind: CloudSpaceKind };
  /** The place counts in the modes "space" and "knowledge" only. */
  CloudNodeList: { spaceId: string; parentId: string | null; title: string; mode: CloudListMode };
  /** The place is for copies, and for the assistant, which looks at the route that is open. */
  CloudEditor: { nodeId: string; spaceId?: string; parentId?: string | null };
  CloudMove: { nodeId: string; spaceId: string };
  CloudPermission: { nodeId: string };
  CloudShare: {
    nodeId: string;
    resourceId: string;
    resourceType: CloudResourceType;
    resourceName: string;
  };
  CloudVersion: { nodeId: string };
  CloudRecycleBin: undefined;
  CloudSharedList: undefined;
  CloudFilePreview: { nodeId: string; name?: string; mimeType?: string };
  CloudSearchResult: { keyword?: string };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const cloudRoutes: Routes<keyof Params> = {
  CloudDocumentHome: {
    load: async () => (await import('./CloudDocumentHomeScreen')).CloudDocumentHomeScreen,
  },
  CloudSpaceList: {
    read(given) {
      const kind = asOneOf(given.kind, SPACE_KINDS);
      return kind ? { kind } : null;
    },
    load: async () => (await import('./browse/CloudSpaceListScreen')).CloudSpaceListScreen,
  },
  CloudNodeList: {
    read(given) {
      const mode = asOneOf(given.mode, LIST_MODES) ?? 'space';
      const spaceId = asText(given.spaceId) ?? '';
      if (!spaceId && (mode === 'space' || mode === 'knowledge')) return null;
      const parentId = asText(given.parentId) ?? null;
      return { spaceId, parentId, title: asText(given.title) ?? '云文档', mode };
    },
    load: async () => (await import('./browse/CloudNodeListScreen')).CloudNodeListScreen,
  },
  CloudEditor: {
    isKept: true,
    read: texts(['nodeId'], ['spaceId', 'parentId']),
    load: async () => (await import('./editor/CloudEditorScreen')).CloudEditorScreen,
  },
  CloudMove: {
    title: '移动到',
    read: texts(['nodeId', 'spaceId']),
    load: async () => (await import('./browse/CloudMoveScreen')).CloudMoveScreen,
  },
  CloudPermission: {
    read: texts(['nodeId']),
    load: async () => (await import('./sharing/CloudPermissionScreen')).CloudPermissionScreen,
  },
  CloudShare: {
    title: '分享',
    read(given) {
      const nodeId = asText(given.nodeId);
      if (!nodeId) return null;
      return {
        nodeId,
        resourceId: asText(given.resourceId) ?? nodeId,
        resourceType: asOneOf(given.resourceType, RESOURCE_TYPES) ?? 'DOCUMENT',
        resourceName: asText(given.resourceName) ?? '云文档内容',
      };
    },
    load: async () => (await import('./sharing/CloudShareScreen')).CloudShareScreen,
  },
  CloudVersion: {
    title: '版本记录',
    read: texts(['nodeId']),
    load: async () => (await import('./document/CloudVersionScreen')).CloudVersionScreen,
  },
  CloudRecycleBin: {
    title: '回收站',
    load: async () => (await import('./browse/CloudRecycleBinScreen')).CloudRecycleBinScreen,
  },
  CloudSharedList: {
    title: '与我共享',
    load: async () => (await import('./browse/CloudSharedListScreen')).CloudSharedListScreen,
  },
  CloudFilePreview: {
    read: texts(['nodeId'], ['name', 'mimeType']),
    load: async () => (await import('./files/CloudFilePreviewScreen')).CloudFilePreviewScreen,
  },
  CloudSearchResult: {
    read: texts([], ['keyword']),
    load: async () => (await import('./browse/CloudSearchResultScreen')).CloudSearchResultScreen,
  },
};
