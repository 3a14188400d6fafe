import { type Routes, texts } from '../core/navigation/routes';

interface Params {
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
