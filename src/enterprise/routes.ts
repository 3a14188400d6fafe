import { type Routes, texts } from '../core/navigation/routes';
import { asTexts } from '../core/read';
import { type EnterpriseMember, readMember } from '../im/organizations/records';

interface OfOrganization {
  organizationId: string;
}

/** Without an id it is the organisation that the hub has selected, else the current company. */
type OfAnyOrganization = { organizationId?: string; organizationName?: string } | undefined;

interface Params {
  ManageEnterprise: undefined;
  EnterpriseContacts: OfAnyOrganization;
  EnterpriseMemberEdit: {
    member: EnterpriseMember;
    /** Shown until the member's department is found in the list. */
    departmentName: string;
    organizationName: string;
  };
  EnterpriseAppManagement: OfAnyOrganization;
  EnterpriseInfo: OfOrganization;
  EnterpriseAdminManagement: OfOrganization;
  EnterpriseChatManagement: OfOrganization;
  EnterpriseSensitiveWords: OfOrganization;
  EnterpriseChatRetention: OfOrganization;
  EnterpriseMessageSettings: OfOrganization;
  EnterpriseGroupChatSettings: OfOrganization;
  /** Without an id it is the current company. */
  CustomerManagement: { orgId?: string; orgName?: string } | undefined;
  /** Works on the session's tenant, whatever the id: who opens it moves there first. */
  MemberResign: { orgId?: string; orgName?: string } | undefined;
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

const ofOrganization = texts(['organizationId']);

export const enterpriseRoutes: Routes<keyof Params> = {
  ManageEnterprise: {
    load: async () => (await import('./hub/ManageEnterpriseScreen')).ManageEnterpriseScreen,
  },
  EnterpriseContacts: {
    read: texts([], ['organizationId', 'organizationName']),
    load: async () =>
      (await import('./directory/EnterpriseContactsScreen')).EnterpriseContactsScreen,
  },
  EnterpriseMemberEdit: {
    read(given) {
      const member = readMember(given.member);
      if (!member.id || !member.organizationId) return null;
      return { member, ...asTexts(given, 'departmentName', 'organizationName') };
    },
    load: async () =>
      (await import('./directory/EnterpriseMemberEditScreen')).EnterpriseMemberEditScreen,
  },
  EnterpriseAppManagement: {
    title: '应用管理',
    read: texts([], ['organizationId']),
    load: async () =>
      (await import('./settings/EnterpriseAppManagementScreen')).EnterpriseAppManagementScreen,
  },
  EnterpriseInfo: {
    title: '企业信息',
    read: ofOrganization,
    load: async () => (await import('./settings/EnterpriseInfoScreen')).EnterpriseInfoScreen,
  },
  EnterpriseAdminManagement: {
    title: '设置管理员',
    read: ofOrganization,
    load: async () =>
      (await import('./settings/EnterpriseAdminManagementScreen')).EnterpriseAdminManagementScreen,
  },
  EnterpriseChatManagement: {
    title: '聊天管理',
    read: ofOrganization,
    load: async () =>
      (await import('./policies/EnterpriseChatManagementScreen')).EnterpriseChatManagementScreen,
  },
  EnterpriseSensitiveWords: {
    title: '敏感词管理',
    read: ofOrganization,
    load: async () =>
      (await import('./policies/EnterpriseSensitiveWordsScreen')).EnterpriseSensitiveWordsScreen,
  },
  EnterpriseChatRetention: {
    title: '聊天记录设置',
    read: ofOrganization,
    load: async () =>
      (await import('./policies/EnterpriseChatRetentionScreen')).EnterpriseChatRetentionScreen,
  },
  EnterpriseMessageSettings: {
    title: '消息管理设置',
    read: ofOrganization,
    load: async () =>
      (await import('./policies/EnterpriseMessageSettingsScreen')).EnterpriseMessageSettingsScreen,
  },
  EnterpriseGroupChatSettings: {
    title: '群聊管理设置',
    read: ofOrganization,
    load: async () =>
      (await import('./policies/EnterpriseGroupChatSettingsScreen'))
        .EnterpriseGroupChatSettingsScreen,
  },
  CustomerManagement: {
    isOfCompany: true,
    read: texts([], ['orgId', 'orgName']),
    load: async () =>
      (await import('./customers/CustomerManagementScreen')).CustomerManagementScreen,
  },
  MemberResign: {
    read: texts([], ['orgId', 'orgName']),
    load: async () => (await import('./customers/MemberResignScreen')).MemberResignScreen,
  },
};
