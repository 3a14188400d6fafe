/** What the server tells of an organisation. Ids are texts, and a text that it leaves out is ''. */
import { asFields, asList, asNumber, asText, asTexts } from '../../core/read';

/** Switches come as true, 1 or "1". */
const isOn = (value: unknown) => value === true || asNumber(value) === 1;

/** Those of policies come as true or 1 only. */
const isAllowed = (value: unknown) => value === true || value === 1;

export function readPage<Item>(value: unknown, read: (item: unknown) => Item) {
  const { data, total } = asFields(value);
  return { data: asList(data).map(item => read(item)), total: asNumber(total) ?? 0 };
}

export type TenantApp = ReturnType<typeof readTenantApp>;
export function readTenantApp(value: unknown) {
  const app = asTexts(value, 'appId', 'appName', 'description', 'avatar', 'bindingStatus');
  return {
    id: app.appId,
    name: app.appName,
    description: app.description,
    avatarUrl: app.avatar,
    enabled: app.bindingStatus === 'ENABLED',
  };
}

/** `id` names the membership and `userId` the account; `name` and `phone` are those at work. */
export type EnterpriseMember = ReturnType<typeof readMember>;
export const readMember = (value: unknown) => ({
  ...asTexts(value, 'id', 'userId', 'organizationId', 'departmentId'),
  ...asTexts(value, 'name', 'phone', 'userNickname', 'userAvatar'),
  administrator: isOn(asFields(value).administrator),
  resigned: isOn(asFields(value).resigned),
});

/** `pid` is the department above; the user is its head. */
export type Department = ReturnType<typeof readDepartment>;
export const readDepartment = (value: unknown) =>
  asTexts(value, 'id', 'name', 'pid', 'userId', 'userNickname', 'userAvatar');

/** `userId` is the owner. */
export type Organization = ReturnType<typeof readOrganization>;
export const readOrganization = (value: unknown) =>
  asTexts(value, 'id', 'name', 'userId', 'creatorName', 'phone');

export type MyOrganization = ReturnType<typeof readMyOrganization>;
export function readMyOrganization(value: unknown) {
  const entry = asTexts(value, 'organizationId', 'organizationName');
  return {
    ...entry,
    /** From whichever of its two places the server has filled. */
    name: entry.organizationName || asTexts(asFields(value).organization, 'name').name,
  };
}

export type OrganizationAdminList = ReturnType<typeof readAdminList>;
export const readAdminList = (value: unknown) => ({
  owner: asTexts(asFields(value).owner, 'userId', 'name', 'userNickname'),
  admins: asList(asFields(value).admins).map(readMember),
});

/** `id` is the account. */
export type MemberCandidate = ReturnType<typeof readCandidate>;
export const readCandidate = (value: unknown) =>
  asTexts(value, 'id', 'name', 'nickname', 'avatar', 'phone');

export type SensitiveWordAction = 'LOG' | 'WARN' | 'BLOCK';
export type SensitiveWord = ReturnType<typeof readSensitiveWord>;
export const readSensitiveWord = (value: unknown) => asTexts(value, 'id', 'word', 'action');

export type GroupChatPolicy = ReturnType<typeof readGroupChatPolicy>;
export function readGroupChatPolicy(value: unknown) {
  const { whoCanCreate, maxMembers, allowExternal, joinConfirmation } = asFields(value);
  return {
    /** "ALL", "ADMIN" or "SUPER_ADMIN". */
    whoCanCreate: asText(whoCanCreate),
    maxMembers: asNumber(maxMembers),
    allowExternal: isAllowed(allowExternal),
    joinConfirmation: isAllowed(joinConfirmation),
  };
}

// The records below go back to the server whole: their readers keep what they don't know.

export type MessagePolicy = ReturnType<typeof readMessagePolicy>;
export function readMessagePolicy(value: unknown) {
  const policy = asFields(value);
  return {
    ...policy,
    /** -1 is never. */
    recallTimeoutMinutes: asNumber(policy.recallTimeoutMinutes),
    maxFileSizeMb: asNumber(policy.maxFileSizeMb),
    autoForwardEnabled: isAllowed(policy.autoForwardEnabled),
  };
}

export type WorkbenchConfig = ReturnType<typeof readWorkbenchConfig>;
export function readWorkbenchConfig(value: unknown) {
  const config = asFields(value);
  return {
    ...config,
    /** Anything but "grid" is a list. */
    displayMode: asText(config.displayMode) ?? 'list',
    groups: asList(config.groups).map(readWorkbenchGroup),
  };
}

export interface WorkbenchGroup {
  /** Null until the server has given it one. */
  id: string | null;
  name: string;
  sortOrder: number;
  apps: WorkbenchApp[];
}

export interface WorkbenchApp {
  /** Of the entry; null until the server has given it one. */
  id: string | null;
  /** A number where none of its digits gets lost that way. */
  appId: string | number;
  appName: string;
  icon?: string | undefined;
  visible: boolean;
  sortOrder: number;
}

function readWorkbenchGroup(value: unknown, index: number): WorkbenchGroup {
  const group = asFields(value);
  return {
    ...group,
    id: asText(group.id) ?? null,
    name: asText(group.name) ?? '',
    sortOrder: asNumber(group.sortOrder) ?? index,
    apps: asList(group.apps).map(readWorkbenchApp),
  };
}

function readWorkbenchApp(value: unknown, index: number): WorkbenchApp {
  const app = asFields(value);
  return {
    ...app,
    id: asText(app.id) ?? null,
    appId: typeof app.appId === 'number' ? app.appId : (asText(app.appId) ?? ''),
    appName: asText(app.appName) ?? '',
    icon: asText(app.icon),
    visible: isOn(app.visible ?? true),
    sortOrder: asNumber(app.sortOrder) ?? index,
  };
}
