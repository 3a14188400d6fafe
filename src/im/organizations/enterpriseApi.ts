/** The administration of an organisation: its applications, people, workbench and chat policies. */
import { http } from '../../auth/http/http';
import { getCurrentConfig } from '../../core/config';
import { logDebug } from '../../core/log';
import { asList, asNumber, isFields } from '../../core/read';
import {
  type GroupChatPolicy,
  type MessagePolicy,
  readAdminList,
  readCandidate,
  readDepartment,
  readGroupChatPolicy,
  readMember,
  readMessagePolicy,
  readMyOrganization,
  readOrganization,
  readPage,
  readSensitiveWord,
  readTenantApp,
  readWorkbenchConfig,
  type SensitiveWordAction,
  type WorkbenchConfig,
} from './records';

/** Without an id it is a new one. */
interface DepartmentEdit {
  id?: string;
  name: string;
  organizationId: string;
  pid?: string | undefined;
  /** The head: '' for none, left out to keep who it is. */
  userId?: string;
}

/** Without an id the account joins. What is left out stays as it is. */
interface MemberEdit {
  id?: string;
  userId: string;
  organizationId: string;
  departmentId?: string | undefined;
  name?: string | undefined;
  phone?: string | undefined;
}

const get = (path: string, params: Record<string, string | number | undefined>) =>
  http.get(path, { params });

/** For bodies that hold nothing but ids and a status. */
function postAndLog(tag: string, path: string, body: object) {
  logDebug(tag, '请求', 'POST', getCurrentConfig().apiUrl + path, JSON.stringify(body));
  return http.post(path, body);
}

export const enterpriseApi = {
  async getTenantApps(organizationId: string) {
    const tag = '[enterpriseApi.getTenantApps]';
    const reply = await postAndLog(tag, '/tenant/app/list', { organizationId });
    const apps = readPage(reply, readTenantApp).data;
    logDebug(tag, '响应', '数据条数:', apps.length);
    return apps;
  },

  updateAppStatus: (organizationId: string, appId: string, enabled: boolean) =>
    postAndLog('[enterpriseApi.updateAppStatus]', '/tenant/app/updateStatus', {
      organizationId,
      appId,
      status: enabled ? 'ENABLED' : 'DISABLED',
    }),

  getMyOrganizationPage: async (pageNo = 1, pageSize = 20) =>
    readPage(
      await http.post('/organization/getMyOrganizationPage', { pageNo, pageSize }),
      readMyOrganization,
    ),

  getOrganizationDetail: async (id: string) =>
    readOrganization(await get('/organization/getOrganizationDetail', { id })),

  editOrganization: (organization: { id: string; name: string }) =>
    http.post('/organization/editOrganization', organization),

  getDepartments: async (organizationId: string) =>
    asList(await get('/organization/getOrganizationDepartmentList', { organizationId })).map(
      readDepartment,
    ),

  getDepartmentDetail: async (id: string) =>
    readDepartment(await get('/organization/getDepartmentDetail', { id })),

  editDepartment: (department: DepartmentEdit) =>
    http.post('/organization/editDepartment', department),

  deleteDepartment: (id: string) => get('/organization/deleteDepartment', { id }),

  /** Also those who have left. */
  getMembers: async (organizationId: string, departmentId?: string) =>
    asList(
      await get('/organization/getOrganizationMemberList', { organizationId, departmentId }),
    ).map(readMember),

  getMemberDetail: async (id: string) =>
    readMember(await get('/organization/getOrganizationMemberDetail', { id })),

  editMember: (member: MemberEdit) => http.post('/organization/editOrganizationMember', member),

  deleteMember: (id: string) => get('/organization/deleteOrganizationMember', { id }),

  searchCandidates: async (keyword: string, organizationId: string) =>
    asList(await get('/organization/searchCandidateMembers', { keyword, organizationId })).map(
      readCandidate,
    ),

  getOrganizationAdminList: async (organizationId: string) =>
    readAdminList(await get('/organization/getOrganizationAdminList', { organizationId })),

  /** `memberId` is the membership's id, not the account's. */
  setOrganizationAdmin: (organizationId: string, memberId: string, administrator: 0 | 1) =>
    http.post('/organization/setOrganizationAdmin', { organizationId, memberId, administrator }),

  getWorkbenchConfig: async (organizationId: string) =>
    readWorkbenchConfig(await get('/tenant/workbench/config', { organizationId })),

  /** Replaces the whole arrangement. */
  saveWorkbenchConfig: (config: WorkbenchConfig & { organizationId: string }) =>
    http.put('/tenant/workbench/config', config),

  listSensitiveWords: async (organizationId: string, pageNo = 1, pageSize = 20) =>
    readPage(
      await get('/chat/sensitiveWord/list', { organizationId, pageNo, pageSize }),
      readSensitiveWord,
    ),

  addSensitiveWord: (organizationId: string, word: string, action: SensitiveWordAction) =>
    http.post('/chat/sensitiveWord/add', { organizationId, word, action }),

  editSensitiveWord: (
    organizationId: string,
    id: string,
    word: string,
    action: SensitiveWordAction,
  ) => http.post('/chat/sensitiveWord/edit', { organizationId, id, word, action }),

  deleteSensitiveWord: (organizationId: string, id: string) =>
    get('/chat/sensitiveWord/delete', { organizationId, id }),

  batchImportSensitiveWords: (organizationId: string, words: readonly string[]) =>
    http.post('/chat/sensitiveWord/batchImport', { organizationId, words }),

  /** 0 days is for ever. Null while none is stored. */
  async getChatRetention(organizationId: string) {
    const reply = await get('/chat/settings/getChatRetention', { organizationId });
    return isFields(reply) ? { retentionDays: asNumber(reply.retentionDays) } : null;
  },

  updateChatRetention: (organizationId: string, retentionDays: number | undefined) =>
    http.post('/chat/settings/updateChatRetention', { organizationId, retentionDays }),

  /** Null while none is stored. */
  async getMessageSettings(organizationId: string) {
    const reply = await get('/chat/settings/getMessageSettings', { organizationId });
    return isFields(reply) ? readMessagePolicy(reply) : null;
  },

  updateMessageSettings: (organizationId: string, policy: MessagePolicy) =>
    http.post('/chat/settings/updateMessageSettings', { organizationId, ...policy }),

  /** Null while none is stored. */
  async getGroupSettings(organizationId: string) {
    const reply = await get('/chat/settings/getGroupSettings', { organizationId });
    return isFields(reply) ? readGroupChatPolicy(reply) : null;
  },

  updateGroupSettings: (organizationId: string, policy: GroupChatPolicy) =>
    http.post('/chat/settings/updateGroupSettings', { organizationId, ...policy }),
};
