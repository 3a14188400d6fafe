import { useAuthStore } from '../auth/authStore';
import { type Routes, texts } from '../core/navigation/routes';

interface Params {
  /** Without an id it is the user's own. */
  Profile: { userId?: string } | undefined;
  EditProfile: undefined;
  MyQrCode: undefined;
  AccountSecurity: undefined;
  Settings: undefined;
  NotificationSettings: undefined;
  YouthMode: undefined;
  HelpCenter: undefined;
  ArticleDetail: { id: string | number };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const accountRoutes: Routes<keyof Params> = {
  Profile: {
    title: ({ userId }) =>
      !userId || userId === useAuthStore.getState().user?.id ? '个人资料' : '详细资料',
    read: texts([], ['userId']),
    load: async () => (await import('./profile/ProfileScreen')).ProfileScreen,
  },
  EditProfile: {
    title: '个人资料',
    load: async () => (await import('./profile/EditProfileScreen')).EditProfileScreen,
  },
  MyQrCode: {
    title: '我的二维码',
    load: async () => (await import('./profile/MyQrCodeScreen')).MyQrCodeScreen,
  },
  AccountSecurity: {
    title: '账号安全',
    load: async () => (await import('./security/AccountSecurityScreen')).AccountSecurityScreen,
  },
  Settings: {
    title: '设置',
    load: async () => (await import('./SettingsScreen')).SettingsScreen,
  },
  NotificationSettings: {
    title: '消息通知',
    load: async () => (await import('./NotificationSettingsScreen')).NotificationSettingsScreen,
  },
  YouthMode: {
    title: '青少年模式',
    load: async () => (await import('./YouthModeScreen')).YouthModeScreen,
  },
  HelpCenter: {
    title: '帮助中心',
    load: async () => (await import('./HelpCenterScreen')).HelpCenterScreen,
  },
  ArticleDetail: {
    title: '文章详情',
    read: texts(['id']),
    load: async () => (await import('./ArticleDetailScreen')).ArticleDetailScreen,
  },
};
