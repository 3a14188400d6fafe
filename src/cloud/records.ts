/** What the server says of spaces, nodes and documents. Every id and revision is a text. */
import { asFields, asList, asNumber, asText, asTexts } from '../core/read';
import { EMPTY_DOCUMENT } from './document/umo';

export type CloudNodeType = 'FOLDER' | 'DOCUMENT' | 'FILE';
export type CloudPermissionType = 'READ' | 'EDIT' | 'OWNER';

export type CloudSpace = ReturnType<typeof normalizeSpace>;
export type KnowledgeBase = ReturnType<typeof normalizeKnowledgeBase>;
export type CloudNode = ReturnType<typeof normalizeNode>;
export type CloudNodePage = ReturnType<typeof normalizeNodePage>;
export type CloudDocumentContent = ReturnType<typeof normalizeDocument>;
export type CloudVersionRecord = ReturnType<typeof normalizeVersion>;
export type CloudFilePreviewInfo = ReturnType<typeof readFilePreview>;

export interface CloudPermissionEntry {
  subjectType: 'USER' | 'DEPARTMENT';
  subjectId: string;
  permissionType: CloudPermissionType;
}

/** The code with which a save of an outdated revision is refused. */
export const STALE_REVISION = '000078';

/** The code with which the service refuses whoever lacks the right to something. */
export const FORBIDDEN = '000403';

/** Its code for what has been deleted, or was never there for this person. */
export const GONE = '000404';

export function normalizeContext(reply: unknown) {
  const { defaultTenantId, tenants } = asFields(reply);
  return {
    defaultTenantId: asText(defaultTenantId) ?? null,
    tenants: asList(tenants).map(tenant => asTexts(tenant, 'organizationId', 'organizationName')),
  };
}

/** `spaceType` is "PERSONAL" or "TEAM". */
export const normalizeSpace = (reply: unknown) =>
  asTexts(reply, 'id', 'tenantId', 'name', 'spaceType');

export const normalizeKnowledgeBase = (reply: unknown) => ({
  ...asTexts(reply, 'id', 'tenantId', 'spaceId', 'name'),
  ...optional(reply, 'homeNodeId', 'ownerId'),
});

export function normalizeNode(reply: unknown) {
  const { parentId, nodeType } = asFields(reply);
  return {
    ...asTexts(reply, 'id', 'tenantId', 'spaceId', 'name'),
    ...optional(reply, 'mimeType', 'fileSize', 'ownerId', 'currentOssKey'),
    ...optional(reply, 'createdAt', 'updatedAt'),
    /** Null at the root of its space. */
    parentId: asText(parentId) ?? null,
    nodeType: normalizeNodeType(nodeType),
  };
}

export function normalizeNodePage(reply: unknown) {
  const page = asFields(reply);
  return { ...page, data: asList(page.data).map(normalizeNode), total: asNumber(page.total) ?? 0 };
}

/** `revision` is "0" until the first save; `contentJson` is the JSON text of an `UmoDocument`. */
export function normalizeDocument(reply: unknown) {
  const document = {
    ...asTexts(reply, 'id', 'tenantId', 'nodeId', 'schemaVersion', 'revision'),
    ...asTexts(reply, 'title', 'contentJson'),
    ...optional(reply, 'lastEditorId', 'safeHtml', 'plainText'),
  };
  // Until then a server may have no text of it.
  if (document.revision === '0') document.contentJson ||= JSON.stringify(EMPTY_DOCUMENT);
  return document;
}

export const normalizeVersion = (reply: unknown) => ({
  ...asTexts(reply, 'id', 'tenantId', 'nodeId', 'revision', 'versionNo', 'versionType'),
  ...optional(reply, 'versionName', 'createdAt', 'plainText'),
});

export const normalizeShare = (reply: unknown) => ({
  ...asTexts(reply, 'id', 'tenantId', 'nodeId', 'token'),
  permissionType: normalizePermissionType(asFields(reply).permissionType),
});

export const readFilePreview = (reply: unknown) => ({
  ...asTexts(reply, 'nodeId'),
  ...optional(reply, 'fileName', 'mimeType', 'fileSize', 'downloadUrl'),
  ...optional(reply, 'previewType', 'textContent'),
});

function normalizeNodeType(type: unknown): CloudNodeType {
  if (type === 'FOLDER' || type === 1) return 'FOLDER';
  return type === 'DOCUMENT' || type === 2 ? 'DOCUMENT' : 'FILE';
}

function normalizePermissionType(type: unknown): CloudPermissionType {
  if (type === 'OWNER' || type === 3) return 'OWNER';
  return type === 'EDIT' || type === 2 ? 'EDIT' : 'READ';
}

export const PERMISSION_CODES = { READ: 1, EDIT: 2, OWNER: 3 } as const;
const SUBJECT_CODES = { USER: 1, DEPARTMENT: 2 } as const;

export const encodePermissions = (entries: readonly CloudPermissionEntry[]) =>
  entries.map(({ subjectType, subjectId, permissionType }) => ({
    subjectType: SUBJECT_CODES[subjectType],
    subjectId,
    permissionType: PERMISSION_CODES[permissionType],
  }));

/** The named fields as texts; a missing one stays missing. */
function optional<Name extends string>(reply: unknown, ...names: Name[]) {
  const fields = asFields(reply);
  const texts: Partial<Record<Name, string>> = {};
  for (const name of names) {
    const text = asText(fields[name]);
    if (text !== undefined) texts[name] = text;
  }
  return texts;
}
