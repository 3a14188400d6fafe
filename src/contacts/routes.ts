import { extractPureUserId } from '../core/ids';
import type { Routes } from '../core/navigation/routes';
import { asText } from '../core/read';

interface Params {
  AddFriend: { inviteAsCustomer?: boolean } | undefined;
  FriendRequests: undefined;
  UserProfile: { userId: string };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const contactsRoutes: Routes<keyof Params> = {
  AddFriend: {
    read: given => ({ inviteAsCustomer: given.inviteAsCustomer === true }),
    load: async () => (await import('./AddFriendScreen')).AddFriendScreen,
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
