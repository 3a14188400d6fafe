import { emojiMarker } from '../core/messages/content';
import {
  copiedTextOf,
  formatFavoriteTime,
  thumbnailOf,
  toFavoriteItem,
  voiceOf,
} from './favoriteItem';

const anItem = (contentType: string, stored: unknown) =>
  toFavoriteItem(
    {
      favoriteId: '1',
      sourceId: '1',
      createTime: '',
      contentType,
      content: typeof stored === 'string' ? stored : JSON.stringify(stored),
    },
    {
      ownId: '1002',
      groupName: () => '项目组',
      friendName: id => (id === '1001' ? '李娜' : undefined),
    },
  );

test.each([
  [{ combineId: '1001-1002', sessionType: 0 }, '来自 李娜'],
  [{ combineId: '1002-1001', sessionType: 0 }, '来自 李娜'],
  [{ combineId: '1002-7', sessionType: 0, displayName: '老王' }, '来自 老王'],
  [{ combineId: '55', sessionType: 1 }, '来自群聊 项目组'],
  [{ combineId: '', sessionType: 0 }, undefined],
])('the source %j', (ctx, label) => expect(anItem('text', { ctx }).sourceLabel).toBe(label));

test('contents that are unreadable, of wrong types or only emoji still have words', () => {
  const smile = emojiMarker('1f600');
  const items = [
    anItem('note', '{broken'),
    anItem('text', 'no JSON'),
    anItem('file', { text: { name: 1 } }),
    anItem('emoji', { text: smile }),
  ];
  expect(items.map(item => item.displayTitle)).toEqual(['笔记', 'no JSON', '[文件]', '表情']);
  expect(copiedTextOf(anItem('emoji', { text: smile }))).toBe('[表情]');
  expect(copiedTextOf(anItem('text', { text: `好 ${smile}` }))).toBe('好');
});

test.each([
  ['text', { type: 'product', name: '龙井' }, '龙井'],
  ['text', { config: { summary: { content: '构建完成' } }, body: { elements: [] } }, '构建完成'],
  [
    'merge_forward',
    { title: '聊天记录', messages: [{ senderName: '李娜', content: '周五发版' }] },
    '聊天记录\n李娜: 周五发版',
  ],
])('%s %j has words, though another client has kept its code alone', (msgType, code, words) => {
  const raw = JSON.stringify(code);
  const item = anItem('text', { msgType, text: raw, raw });
  expect([item.displayTitle, copiedTextOf(item)]).toEqual([words, words]);
});

test.each([
  ['note', { noteId: '1', title: '', content: '正文' }, '笔记', '正文'],
  ['link', { url: 'https://a.cn' }, '[链接]', 'https://a.cn'],
  ['miniprogram', { title: '外卖', url: 'https://a.cn' }, '外卖', '外卖'],
  ['location', { text: '[位置]', raw: '北京路1号' }, '北京路1号', '北京路1号'],
])('%s %j shows and copies words, not its code', (contentType, stored, title, copied) => {
  const item = anItem(contentType, stored);
  expect([item.displayTitle, copiedTextOf(item)]).toEqual([title, copied]);
});

test('a recording has its length in seconds, from the extra or from behind its address', () => {
  const url = 'https://a.cn/a.m4a';
  expect(voiceOf(anItem('voice', { raw: url, extra: { duration: 3 } }))).toEqual({
    url,
    seconds: 3,
  });
  const embedded = anItem('voice', { raw: `${url}__MSG_EXT__{"duration":12}` });
  expect(voiceOf(embedded)).toEqual({ url, seconds: 12 });
});

test('no file of this device is shown or played because a content names it', () => {
  expect(thumbnailOf(anItem('image', { raw: 'file:///private/a.png' }))).toBeUndefined();
  expect(voiceOf(anItem('voice', { raw: '/private/a.m4a' })).url).toBeUndefined();
});

test('times are those of the device', () => {
  const now = new Date(2026, 2, 4, 12);
  const at = (date: Date) => formatFavoriteTime(date.toISOString(), now);
  expect(at(new Date(2026, 2, 4, 9, 5))).toBe('今天 09:05');
  expect(at(new Date(2019, 2, 4, 14, 30))).toBe('3月4日 14:30');
  expect(['', '0'].map(none => formatFavoriteTime(none))).toEqual(['', '']);
});
