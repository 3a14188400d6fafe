/**
 * The contract between screens: route names with their parameters. Parameters are ids and plain
 * values, and any of them may be missing or text: pushes and pages open routes too.
 */
// A type, not an interface: the navigation library asks for an index signature.
export type RouteParams = {
  MainTabs: undefined;
  ChatRoom: {
    /** The other user's id, or the group's. */
    sessionId: string;
    name?: string;
    isGroup?: boolean;
    /** A message to show first, by id or fingerprint. */
    scrollToMessageId?: string;
  };
  AddFriend: undefined;
  FriendRequests: undefined;
  UserProfile: { userId: string };
  Settings: undefined;
  NotificationSettings: undefined;
  YouthMode: undefined;
  HelpCenter: undefined;
  ArticleDetail: { id: string | number };
  /** With both a token and a tenant, pages of the address's own origin are told them. */
  WebView: { url: string; title?: string; saasToken?: string; tenantId?: string };
  Login: undefined;
  Register: undefined;
  ForgetPassword: undefined;
  Verification: { phone: string; status: string };
};

export type RouteName = keyof RouteParams;

declare global {
  namespace ReactNavigation {
    interface RootParamList extends RouteParams {}
  }
}
