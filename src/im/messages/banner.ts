/** The banner that announces a message of a conversation which the user isn't looking at. */
import { create } from 'zustand';
import { registerSignOutStep } from '../../auth/signOut';
import { extractPureUserId } from '../../core/ids';
import { withEmojiCharacters } from '../../core/messages/content';
import { getCurrentRouteSnapshot, type RouteSnapshot } from '../../core/navigation/navigation';
import { asFields, asText } from '../../core/read';
import { appActivity } from '../../platform/system/activity';
import type { ActivityState } from '../../platform/system/activity.types';
import type { SessionRow } from '../../storage';
import { getBotDisplayName } from '../people/bots';

export interface MessageBannerData {
  conversationId: string;
  title: string;
  content: string;
  avatar?: string;
  isGroup: boolean;
}

interface MessageBannerStore {
  banner: MessageBannerData | null;
  /** In place of the one that is shown. */
  showBanner(banner: MessageBannerData): void;
  hideBanner(): void;
}

export const useMessageBannerStore = create<MessageBannerStore>()(set => ({
  banner: null,
  showBanner: banner => set({ banner }),
  hideBanner: () => set({ banner: null }),
}));

registerSignOutStep('消息横幅', () => useMessageBannerStore.getState().hideBanner());

export function isViewingConversation(
  route: RouteSnapshot | undefined,
  conversationId: string,
): boolean {
  if (route?.name !== 'ChatRoom') return false;
  const sessionId = asText(asFields(route.params).sessionId);
  return extractPureUserId(sessionId) === extractPureUserId(conversationId);
}

export function shouldShowForegroundMessageBanner(message: {
  appState: ActivityState;
  route: RouteSnapshot | undefined;
  conversationId: string;
  senderId: string;
  currentUserId: string;
  muted: boolean;
}): boolean {
  const { appState, route, conversationId, senderId, currentUserId, muted } = message;
  if (appState !== 'active' || !route || muted) return false;
  if (extractPureUserId(senderId) === extractPureUserId(currentUserId)) return false;
  // The conversation list shows the message by itself.
  return route.name !== 'Home' && !isViewingConversation(route, conversationId);
}

/** The conversation's row as it is with the message in it. */
export interface AnnouncedMessage {
  session: Pick<
    SessionRow,
    'remark' | 'nickname' | 'friend_id' | 'group_id' | 'content' | 'avatar' | 'mute'
  >;
  conversationId: string;
  senderId: string;
  currentUserId: string;
  isGroup: boolean;
}

/** True when the banner shows. */
export function presentForegroundMessageBanner(message: AnnouncedMessage): boolean {
  const isShown = shouldShowForegroundMessageBanner({
    ...message,
    appState: appActivity.current(),
    route: getCurrentRouteSnapshot(),
    muted: message.session.mute === 1,
  });
  if (isShown) {
    useMessageBannerStore.getState().showBanner(createForegroundMessageBannerData(message));
  }
  return isShown;
}

export function createForegroundMessageBannerData({
  session,
  conversationId,
  isGroup,
}: Pick<AnnouncedMessage, 'session' | 'conversationId' | 'isGroup'>): MessageBannerData {
  const peer = isGroup ? session.group_id : session.friend_id;
  // Its first message may be here before the conversation has a name.
  const assistant = isGroup ? null : getBotDisplayName(conversationId);
  return {
    conversationId,
    title: assistant || session.remark || session.nickname || peer || conversationId,
    content: withEmojiCharacters(session.content ?? ''),
    avatar: session.avatar || undefined,
    isGroup,
  };
}

/** The user has gone where the banner points, or can see its message anyway, or has signed out. */
export const shouldDismissForegroundMessageBanner = (
  route: RouteSnapshot | undefined,
  conversationId: string,
) =>
  route?.name === 'Home' || route?.name === 'Login' || isViewingConversation(route, conversationId);

export function dismissForegroundMessageBannerForCurrentRoute(): void {
  const { banner, hideBanner } = useMessageBannerStore.getState();
  if (!banner) return;
  if (shouldDismissForegroundMessageBanner(getCurrentRouteSnapshot(), banner.conversationId)) {
    hideBanner();
  }
}
