import type { Routes } from '../../core/navigation/routes';

interface Params {
  DeveloperTools: undefined;
  MessageExample: undefined;
  FeishuMessageExample: undefined;
  MallMessageExample: undefined;
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

const examples = () => import('./exampleScreens');

export const developerRoutes: Routes<keyof Params> = {
  DeveloperTools: {
    title: '开发工具',
    load: async () => (await import('./DeveloperToolsScreen')).DeveloperToolsScreen,
  },
  MessageExample: {
    title: '消息示例',
    load: async () => (await examples()).MessageExampleScreen,
  },
  FeishuMessageExample: {
    title: '飞书消息示例',
    load: async () => (await examples()).FeishuMessageExampleScreen,
  },
  MallMessageExample: {
    title: '商城消息示例',
    load: async () => (await examples()).MallMessageExampleScreen,
  },
};
