import { emojiMarker } from '../../core/messages/content';
import { summarizeMessageForTask } from '../taskSource';
import { aMessage } from '../testMessage';
import { bottomBarOf, isMuted } from './conversation';
import {
  messageOf,
  NOTHING_WRITTEN,
  withAnsweredMention,
  withMentions,
  withReply,
  withText,
} from './input/draft';
import {
  mentionOf,
  pickerRows,
  readRecentMentions,
  rememberMentions,
} from './input/mentionMembers';
import { canRecall, copiedText, selectableBelow } from './messageRules';

/** The draft after this text was typed; "|" is the caret. */
const typed = (text: string) => withText(NOTHING_WRITTEN, text.replace('|', ''), text.indexOf('|'));

test.each([
  ['|', undefined],
  ['@|', { at: 0, filter: '' }],
  ['你好 @李|', { at: 3, filter: '李' }],
  ['@李娜 @王|', { at: 4, filter: '王' }],
  ['@|请看一下', { at: 0, filter: '' }],
  ['写信到 a@b.cn|', undefined],
  ['@李娜 好|', undefined],
  ['@李娜\n好|', undefined],
])('in %j the open mention is %j', (text, mention) => {
  const { openMention } = typed(text);
  expect(openMention).toEqual(mention && { ...mention, isAnswered: false });
});

test('a picker that was closed stays closed for its "@", but not for another', () => {
  const closed = withAnsweredMention(typed('@|'));
  const isAsked = (text: string) => withText(closed, text).openMention?.isAnswered === false;
  expect([isAsked('@李'), isAsked('@李 @'), isAsked('好 @')]).toEqual([false, true, true]);
});

const li = { userId: 'li', nickname: '李娜' };
const wang = { userId: 'wang', nickname: '王芳' };

test('picked names take the place of what was typed, and go out while they are in the text', () => {
  expect(withMentions(typed('@|请看一下'), [wang]).text).toBe('@王芳 请看一下');
  const draft = withMentions(typed('请 @l|'), [li, wang]);
  expect(draft.text).toBe('请 @李娜 @王芳 ');
  expect(messageOf(draft)).toEqual({
    type: 'text',
    content: '请 @李娜 @王芳',
    extra: { mentions: [li, wang], to: ['li', 'wang'] },
  });
  expect(messageOf({ ...draft, text: '请 @王芳 看' }).extra?.to).toEqual(['wang']);
  expect(messageOf({ ...draft, text: '算了' })).toEqual({ type: 'text', content: '算了' });
  const namesake = { userId: 'li2', nickname: li.nickname };
  const corrected = withText(withMentions(typed('@|请看'), [li]), '@请看', 1);
  expect(messageOf(withMentions(corrected, [namesake])).extra?.to).toEqual(['li2']);
  // As an iPhone has it until a word is chosen.
  expect(messageOf({ text: ' o\u2006k', mentions: [] }).content).toBe('ok');

  const flower = { userId: 'hua', nickname: '小花🌸' };
  const typedOn = `@小花${emojiMarker('1f338')} 看`;
  expect(messageOf({ text: typedOn, mentions: [flower] }).extra?.to).toEqual(['hua']);
});

test.each([
  [' ', '好的'],
  ['嗯', '嗯 好的'],
  ['嗯 ', '嗯 好的'],
])('a drafted reply behind %j gives %j', (text, result) => {
  expect(withReply({ ...NOTHING_WRITTEN, text }, '好的').text).toBe(result);
});

test('a task is named as its message reads, emoji too', () => {
  const message = aMessage({ content: `寄样品${emojiMarker('1f4e6')}` });
  expect(summarizeMessageForTask(message)).toBe('寄样品📦');
});

test.each([
  [`好${emojiMarker('1f44c')}`, '好👌'],
  ['{"type":"product","name":"龙井"}', '龙井'],
])('of %j people copy %j', (content, copied) => {
  expect(copiedText(aMessage({ content }))).toBe(copied);
});

test('a muted group still hears its owner and administrators', () => {
  const group = { id: 'g', groupName: '', owner: 'owner', forbidden: 1 };
  const members = [{ userId: 'admin', administrator: 1 }, { userId: 'member' }];
  const muted = (ownId: string) => isMuted(group, members, ownId);
  expect(['owner', 'admin', 'member'].filter(muted)).toEqual(['member']);
  expect(isMuted({ ...group, forbidden: 0 }, members, 'member')).toBe(false);
});

const assistant = { id: 'bot_order', isGroup: false };
const group = { id: 'g', isGroup: true };
test.each([
  ['selection', { peer: assistant, isSelecting: true }],
  ['none', { peer: assistant }],
  ['input', { peer: { id: 'bot_file', isGroup: false } }],
  ['muted', { peer: group, isMuted: true }],
  ['input', { peer: group }],
])('the bottom bar is %s for %j', (bar, room) => {
  expect(bottomBarOf({ isSelecting: false, isMuted: false, isOutsider: false, ...room })).toBe(bar);
});

test.each([
  [true, 120_000, {}],
  [false, 120_001, {}],
  [false, 1000, { isMe: false }],
  [false, 1000, { status: 'failed' as const }],
])('recalling is offered: %s, after %d ms, for %j', (isOffered, age, over) => {
  const message = aMessage({ isMe: true, ...over });
  expect(canRecall(message, message.timestamp + age)).toBe(isOffered);
});

test('selecting what follows goes on from the message that was selected last', () => {
  const messages = ['a', 'b', 'c', 'd'].map(id => aMessage({ id }));
  messages.splice(3, 0, aMessage({ id: 'notice', type: 'action' }));
  expect(selectableBelow(messages, ['d', 'b'])).toEqual(['c']);
  expect(selectableBelow(messages, ['d'])).toEqual([]);
  const full = Array.from({ length: 99 }, (_, index) => `${index}`);
  expect(selectableBelow(messages, [...full.slice(1), 'a'])).toEqual([]);
});

test('the picker offers everybody else, those mentioned lately first, and finds them by any name', async () => {
  const li = { userId: 'li', userNickname: 'AB', remarkName: '李娜' };
  const wang = { userId: 'wang', userNickname: '王芳' };
  const members = [{ userId: 'me', userNickname: '我' }, li, { userId: 'xab' }, wang];
  await rememberMentions('g', [wang, li]);
  await rememberMentions('other', [wang]);
  const recent = await readRecentMentions();
  const offered = (query: string) =>
    pickerRows({ members, ownId: 'me', groupId: 'g', recent, query }).map(row =>
      row.kind === 'header' ? row.title : mentionOf(row.member).nickname,
    );
  expect(offered('')).toEqual(['最常提醒', '李娜', '王芳', '所有成员', '李娜', 'xab', '王芳']);
  expect(offered(' ab')).toEqual(['李娜', 'xab']);

  const many = Array.from({ length: 12 }, (_, index) => ({ userId: `user ${index}` }));
  await rememberMentions('g', many);
  expect((await readRecentMentions()).map(({ userId }) => userId)).toEqual(
    many
      .map(({ userId }) => userId)
      .reverse()
      .slice(0, 10),
  );
});
