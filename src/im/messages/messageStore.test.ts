import { useAuthStore } from '../../auth/authStore';
import { type ChatMessage, useMessageStore } from './messageStore';

const OWN = '1';
const aMessage = (id: string, over: Partial<ChatMessage> = {}): ChatMessage => ({
  id,
  type: 'text',
  content: id,
  senderId: '2',
  receiverId: OWN,
  conversationId: '2',
  timestamp: 1000,
  status: 'sent',
  isGroup: false,
  ...over,
});

const state = () => useMessageStore.getState();
const conversation = (id = '2') => state().conversations.find(item => item.id === id);

beforeEach(() => useAuthStore.setState({ user: { id: OWN } }));
afterEach(() => state().reset());

test('messages stand newest first, within one moment in the order of arrival, and only once', () => {
  state().addMessages([
    aMessage('a'),
    aMessage('c', { timestamp: 3000 }),
    aMessage('b', { timestamp: 2000, fp: 'fp-b' }),
    aMessage('d', { timestamp: 3000 }),
  ]);
  const before = state();
  state().addMessages([aMessage('a'), aMessage('b again', { fp: 'fp-b' })]);
  expect(state().messages['2']?.map(({ id }) => id)).toEqual(['d', 'c', 'b', 'a']);
  expect(state()).toBe(before);
});

test('messages of others are unread where the user is not looking', () => {
  state().setCurrentConversation('3');
  state().addMessages([
    aMessage('a'),
    aMessage('b', { senderId: OWN, receiverId: '2' }),
    aMessage('c', { senderId: '3', conversationId: '3', timestamp: 2000 }),
  ]);
  expect(state().conversations.map(item => [item.id, item.unreadCount])).toEqual([
    ['3', 0],
    ['2', 1],
  ]);
  state().markAsRead('2');
  expect(conversation()?.unreadCount).toBe(0);
});

test('when the last message is deleted, the one before it is the last', () => {
  state().addMessages([aMessage('a'), aMessage('b', { timestamp: 2000 })]);
  state().deleteMessage('2', 'b');
  expect(conversation()?.lastMessage?.id).toBe('a');
  state().deleteMessage('2', 'a');
  expect(conversation()?.lastMessage).toBeUndefined();
});

test.each([
  ['d', ['b', 'c', 'd']],
  ['a', ['b', 'a']],
  ['not shown', ['b']],
])('the range from the message tapped last to %s', (end, selected) => {
  state().enterMultiSelect();
  state().toggleSelect('b');
  state().selectRange(end, ['a', 'b', 'c', 'd', 'e']);
  expect(state().selectedIds).toEqual(selected);
});

test('at most 99 messages can be selected, in every way', () => {
  const many = Array.from({ length: 120 }, (_, at) => `m${at}`);
  state().enterMultiSelect('m5');
  state().selectMultiple(many);
  expect(state().selectedIds).toHaveLength(99);
  expect(state().selectedIds.slice(0, 3)).toEqual(['m5', 'm0', 'm1']);
  state().toggleSelect('another');
  expect(state().selectedIds).not.toContain('another');
  state().toggleSelect('m5');
  state().toggleSelect('another');
  expect(state().selectedIds.at(-1)).toBe('another');
});
