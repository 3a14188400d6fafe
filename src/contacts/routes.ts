import { extractPureUserId } from '../core/ids';
import { type Routes, texts } from '../core/navigation/routes';
import { asNumber, asText } from '../core/read';
import type { PersonalCard } from './recommend/personalCard';

interface Params {
  AddFriend: { inviteAsCustomer?: boolean } | undefined;
  PhoneContacts: undefined;
  /** With the text of a code that has been read already. */
  Scan: { initialContent?: string } | undefined;
  FriendRequests: undefined;
  RecommendToFriend: PersonalCard;
  /** `source` is 0 from a profile, 1 from a message. */
  Report: { userId: string; type: number; source: number };
  UserProfile: { userId: string };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const contactsRoutes: Routes<keyof Params> = {
  AddFriend: {
    // Somebody can be invited as a customer of it.
    isOfCompany: true,
    read: given => ({ inviteAsCustomer: given.inviteAsCustomer === true }),
    load: async () => (await import('./AddFriendScreen')).AddFriendScreen,
  },
  PhoneContacts: {
    title: '手机联系人',
    load: async () => (await import('./phone/PhoneContactsScreen')).PhoneContactsScreen,
  },
  Scan: {
    read: given => ({ initialContent: asText(given.initialContent)?.trim() }),
    load: async () => (await import('./scan/ScanScreen')).ScanScreen,
  },
  RecommendToFriend: {
    title: '选择',
    read(given) {
      const card = texts([], ['userId', 'username', 'nickname', 'avatar', 'account'])(given);
      return card?.username || card?.userId ? card : null;
    },
    load: async () => (await import('./recommend/RecommendToFriendScreen')).RecommendToFriendScreen,
  },
  Report: {
    title: '投诉',
    read(given) {
      const userId = extractPureUserId(asText(given.userId));
      const [type, source] = [asNumber(given.type) ?? 0, asNumber(given.source) ?? 0];
      return userId === '' ? null : { userId, type, source };
    },
    load: async () => (await import('./report/ReportScreen')).ReportScreen,
  },
  FriendRequests: {
    title: '新的朋友',
    load: async () => (await import('./FriendRequestsScreen')).FriendRequestsScreen,
  },
  UserProfile: {
    title: '',
    isMainRoad: true,
    read(given) {
      const userId = extractPureUserId(asText(given.userId));
      return userId === '' ? null : { userId };
    },
    load: async () => (await import('./UserProfileScreen')).UserProfileScreen,
  },
};
