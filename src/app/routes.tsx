/**
 * Every full-screen route: its screen, its header and who may open it. A screen's code is fetched
 * when it opens, and ahead of time once the app is idle. To add one: its parameters in
 * core/routes.ts, its line here.
 */
import type { ComponentType } from 'react';
import type { RouteName } from '../core/navigation/routes';
import { lazyScreen } from './lazyScreen';

type Group = 'signedIn' | 'signedOut';

interface Route {
  /** Left out: both. */
  for?: Group;
  // biome-ignore lint/suspicious/noExplicitAny: each screen declares its own route and navigation
  load: () => Promise<ComponentType<any>>;
  /** Without a title the screen draws its own header. */
  title?: string;
}

const table: Record<RouteName, Route> = {
  MainTabs: { for: 'signedIn', load: async () => (await import('./MainTabs')).MainTabs },
  ChatRoom: {
    for: 'signedIn',
    load: async () => (await import('../chat/room/ChatRoomScreen')).ChatRoomScreen,
  },
  AddFriend: {
    for: 'signedIn',
    load: async () => (await import('../contacts/AddFriendScreen')).AddFriendScreen,
  },
  FriendRequests: {
    for: 'signedIn',
    title: '新的朋友',
    load: async () => (await import('../contacts/FriendRequestsScreen')).FriendRequestsScreen,
  },
  UserProfile: {
    for: 'signedIn',
    title: '',
    load: async () => (await import('../contacts/UserProfileScreen')).UserProfileScreen,
  },
  Settings: {
    for: 'signedIn',
    title: '设置',
    load: async () => (await import('../account/SettingsScreen')).SettingsScreen,
  },
  NotificationSettings: {
    for: 'signedIn',
    title: '消息通知',
    load: async () =>
      (await import('../account/NotificationSettingsScreen')).NotificationSettingsScreen,
  },
  HelpCenter: {
    for: 'signedIn',
    title: '帮助中心',
    load: async () => (await import('../account/HelpCenterScreen')).HelpCenterScreen,
  },
  ArticleDetail: {
    for: 'signedIn',
    title: '文章详情',
    load: async () => (await import('../account/ArticleDetailScreen')).ArticleDetailScreen,
  },
  YouthMode: {
    for: 'signedIn',
    title: '青少年模式',
    load: async () => (await import('../account/YouthModeScreen')).YouthModeScreen,
  },
  Login: {
    for: 'signedOut',
    load: async () => (await import('../signin/LoginScreen')).LoginScreen,
  },
  Register: {
    for: 'signedOut',
    title: '注册',
    load: async () => (await import('../signin/RegisterScreen')).RegisterScreen,
  },
  ForgetPassword: {
    for: 'signedOut',
    title: '设置密码',
    load: async () => (await import('../signin/ForgetPasswordScreen')).ForgetPasswordScreen,
  },
  Verification: {
    for: 'signedOut',
    title: '验证码',
    load: async () => (await import('../signin/VerificationScreen')).VerificationScreen,
  },
  WebView: {
    load: async () => (await import('../media/browser/WebViewScreen')).WebViewScreen,
  },
};

const routes = Object.entries(table)
  // The first route that a person has is where the app opens: never one that everybody has.
  .sort(([, one], [, other]) => Number(!one.for) - Number(!other.for))
  .map(([name, { load, ...route }]) => ({
    ...route,
    name: name as RouteName,
    screen: lazyScreen(load),
  }));

export const routesFor = (group: Group) =>
  routes.filter(route => !route.for || route.for === group);

/** Fetches their code, one after the other. What fails is fetched again when it opens. */
export async function preloadRoutes(group: Group): Promise<void> {
  for (const { screen } of routesFor(group)) await screen.preload().catch(() => {});
}
