import { type Routes, texts } from '../core/navigation/routes';
import { asOneOf, asText, asTextList } from '../core/read';

type VisibilityMode = 'selected' | 'excluded';

interface Params {
  CircleFeed: undefined;
  /** Both are what the picker hands back. */
  CircleCompose: { visibilityMode?: VisibilityMode; visibilityUserIds?: string[] } | undefined;
  CircleVisibilityPicker: { mode: VisibilityMode; preSelected?: readonly string[] };
  CircleDetail: { postId: string };
  CircleUser: { userId: string };
  CircleNotifications: undefined;
  Meet: undefined;
  GroupSquare: undefined;
  GroupSquareList: { mode: 'hot' | 'latest' | 'search'; keyword?: string };
  GroupSquareDetail: { groupId: string; fromMatch?: boolean };
  /** Without a group the server picks one after the other. */
  GroupSquareQuiz: { groupId?: string };
  GroupSquareSettings: { groupId: string };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

const LIST_TITLES = { hot: '火热排行榜', latest: '最新群组', search: '搜索结果' };

const readMode = (value: unknown) => (value === 'selected' ? 'selected' : 'excluded');

export const circleRoutes: Routes<keyof Params> = {
  CircleFeed: { load: async () => (await import('./feed/CircleFeedScreen')).CircleFeedScreen },
  CircleCompose: {
    title: '发布动态',
    isKept: true,
    read: ({ visibilityMode: mode, visibilityUserIds: ids }) =>
      mode && Array.isArray(ids)
        ? { visibilityMode: readMode(mode), visibilityUserIds: asTextList(ids) }
        : {},
    load: async () => (await import('./feed/compose/CircleComposeScreen')).CircleComposeScreen,
  },
  CircleVisibilityPicker: {
    title: ({ mode }) => (mode === 'selected' ? '选择可见好友' : '选择排除好友'),
    read: ({ mode, preSelected }) => ({
      mode: readMode(mode),
      preSelected: asTextList(preSelected),
    }),
    load: async () =>
      (await import('./feed/compose/CircleVisibilityPickerScreen')).CircleVisibilityPickerScreen,
  },
  CircleDetail: {
    title: '动态详情',
    read: texts(['postId']),
    load: async () => (await import('./feed/CircleDetailScreen')).CircleDetailScreen,
  },
  CircleUser: {
    title: '个人圈子',
    read: texts(['userId']),
    load: async () => (await import('./feed/CircleUserScreen')).CircleUserScreen,
  },
  CircleNotifications: {
    title: '圈子消息',
    load: async () => (await import('./feed/CircleNotificationScreen')).CircleNotificationScreen,
  },
  Meet: {
    gestureEnabled: false,
    isKept: true,
    load: async () => (await import('./meet/MeetScreen')).MeetScreen,
  },
  GroupSquare: {
    load: async () => (await import('./square/home/GroupSquareScreen')).GroupSquareScreen,
  },
  GroupSquareList: {
    title: ({ mode }) => LIST_TITLES[mode],
    read: ({ mode, keyword }) => ({
      mode: asOneOf(mode, ['latest', 'search']) ?? 'hot',
      keyword: asText(keyword),
    }),
    load: async () => (await import('./square/GroupSquareListScreen')).GroupSquareListScreen,
  },
  GroupSquareDetail: {
    title: '群详情',
    read(given) {
      const groupId = asText(given.groupId);
      return groupId ? { groupId, fromMatch: given.fromMatch === true } : null;
    },
    load: async () => (await import('./square/GroupSquareDetailScreen')).GroupSquareDetailScreen,
  },
  GroupSquareQuiz: {
    title: '蒙面答题',
    read: texts([], ['groupId']),
    load: async () => (await import('./square/quiz/GroupSquareQuizScreen')).GroupSquareQuizScreen,
  },
  GroupSquareSettings: {
    title: '群组广场设置',
    read: texts(['groupId']),
    load: async () =>
      (await import('./square/settings/GroupSquareSettingsScreen')).GroupSquareSettingsScreen,
  },
};
