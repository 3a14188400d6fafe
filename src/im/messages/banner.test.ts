import { emojiMarker } from '../../core/messages/content';
import {
  createForegroundMessageBannerData,
  shouldDismissForegroundMessageBanner,
  shouldShowForegroundMessageBanner,
} from './banner';

const room = (sessionId: string) => ({ name: 'ChatRoom', params: { sessionId } });
const message = {
  appState: 'active',
  route: { name: 'Mine' },
  conversationId: '2',
  senderId: '2',
  currentUserId: '1',
  muted: false,
} as const;

test.each([
  [{}, true],
  [{ route: room('3') }, true],
  [{ route: room('2-4') }, false],
  [{ route: { name: 'Home' } }, false],
  [{ route: undefined }, false],
  [{ senderId: '1-3' }, false],
  [{ muted: true }, false],
  [{ appState: 'inactive' as const }, false],
])('with %j a message is announced: %s', (over, isShown) => {
  expect(shouldShowForegroundMessageBanner({ ...message, ...over })).toBe(isShown);
});

test('a banner goes when its message can be seen, or when the user signs out', () => {
  const routes = [{ name: 'Home' }, { name: 'Login' }, room('2'), room('3'), { name: 'Mine' }];
  expect(routes.map(route => shouldDismissForegroundMessageBanner(route, '2'))).toEqual([
    true,
    true,
    true,
    false,
    false,
  ]);
});

test.each([
  ['a group', { conversationId: '7', isGroup: true }, '7'],
  ['an assistant', { conversationId: 'bot_message', isGroup: false }, '消息助手'],
])(
  '%s whose conversation has no name yet, and an emoji that reads as one',
  (_, conversation, title) => {
    const content = `hi${emojiMarker('1f44b')}`;
    const session = { remark: null, nickname: '', friend_id: null, group_id: null, content };
    expect(
      createForegroundMessageBannerData({
        session: { ...session, avatar: '', mute: 0 },
        ...conversation,
      }),
    ).toEqual({ ...conversation, title, content: 'hi👋', avatar: undefined });
  },
);
