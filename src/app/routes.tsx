/**
 * Every full-screen route: its screen, its header and who may open it. A screen's code is fetched
 * when it opens, and ahead of time once the app is idle. To add one: its parameters in
 * core/routes.ts, its line here.
 */
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { ComponentType } from 'react';
import type { RouteName, RouteParams } from '../core/routes';
import { lazyScreen } from './lazyScreen';
import { WaitingScreen } from './WaitingScreen';

interface Route<Name extends RouteName> {
  /** Left out: both. */
  for?: 'signedIn' | 'signedOut';
  // biome-ignore lint/suspicious/noExplicitAny: each screen declares its own route and navigation
  load: () => Promise<ComponentType<any>>;
  /** Without a title the screen draws its own header. */
  title?: string | ((params: RouteParams[Name]) => string);
  options?: NativeStackNavigationOptions;
}

const table: { [Name in RouteName]: Route<Name> } = {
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

export const routes = Object.entries(table)
  // The first route that a person has is where the app opens: never one that everybody has.
  .sort(([, one], [, other]) => Number(!one.for) - Number(!other.for))
  .map(([name, route]) => ({
    name: name as RouteName,
    for: route.for,
    title: route.title as string | ((params: unknown) => string) | undefined,
    options: route.options,
    screen: lazyScreen(route.load, WaitingScreen),
  }));

/** Fetches the code of the routes that this person can open, one after the other. */
export async function preloadRoutes(group: 'signedIn' | 'signedOut'): Promise<void> {
  for (const route of routes) {
    if (!route.for || route.for === group) await route.screen.preload().catch(() => {});
  }
}
