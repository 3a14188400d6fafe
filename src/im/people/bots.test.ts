import { buildMentionMetadata } from '../messages/mentions';
import { getBotDisplayName, isApplicationBotUser, isBotSession, isBotUser } from './bots';
import { type Friend, isBot, useFriendStore } from './friendStore';

test('assistants are known by their id, on whatever device', () => {
  expect([isBotUser('bot_file-4'), isBotSession('bot_file-4')]).toEqual([true, false]);
  expect([isBotUser('bot_order'), isBotSession('bot_order')]).toEqual([true, true]);
  expect([isBotUser(''), isBotUser('1000-4')]).toEqual([false, false]);
  expect(getBotDisplayName('bot_order')).toBe('订单助手');
});

test('bots of applications are known by their id or their role', () => {
  expect(isApplicationBotUser('appbot_7-4')).toBe(true);
  expect(['10', 10, 12, null].map(role => isApplicationBotUser('7', role))).toEqual([
    true,
    true,
    false,
    false,
  ]);
});

test('a friend may be a program by its role alone', () => {
  const friend = { id: '1', name: '', avatar: '', status: 'normal', starMark: 0 } as const;
  const friends = [
    { ...friend, userId: '7', roleId: 10 },
    { ...friend, userId: '8', roleId: 1 },
  ];
  useFriendStore.getState().setFriends(friends as Friend[]);
  expect(['7', '8', '9', 'appbot_9', 'bot_file'].map(isBot)).toEqual([
    ...[true, false, false, true, true],
  ]);
});

test('whoever is picked twice is mentioned once', () => {
  const [ann, again, nobody] = [
    { userId: '1', nickname: 'Ann' },
    { userId: '1', nickname: 'Anna' },
    { userId: '', nickname: '' },
  ];
  expect(buildMentionMetadata([ann, again, nobody])).toEqual({ mentions: [ann], to: ['1'] });
});
