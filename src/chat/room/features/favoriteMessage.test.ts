import { emojiMarker, type MessageBody } from '../../../core/messages/content';
import { favoriteOfMessage } from '../../../im/favorites/favoriteContent';
import { keptBodyOf, parseFavoriteItemToMessage } from './favoriteMessage';

const file = JSON.stringify({ url: 'https://a.cn/a.mp4', name: 'a.mp4', size: 7, duration: 3 });
const place = { latitude: -33.9, longitude: 151.2, address: '悉尼' };

test.each([
  ['text', 'no JSON', { type: 'text', content: 'no JSON' }],
  ['text', { raw: '', text: '你好' }, { type: 'text', content: '你好' }],
  ['text', { raw: '{"body":{"elements":[]}}' }, { type: 'text', content: '[卡片消息]' }],
  ['text', { text: '你好' }, { type: 'text', content: '你好' }],
  ['link', { url: 'https://a.cn' }, { type: 'text', content: 'https://a.cn' }],
  ['link', { title: '甲', text: 'https://a.cn' }, { type: 'text', content: 'https://a.cn' }],
  ['note', { title: ' ', content: ' 正文 ' }, { type: 'text', content: '正文' }],
  ['note', { title: '', content: '' }, null],
  [
    'video',
    { raw: file },
    {
      type: 'video',
      content: 'https://a.cn/a.mp4',
      extra: { fileName: 'a.mp4', fileSize: 7, duration: 3 },
    },
  ],
  ['video', { raw: '{"name":"a.mp4"}' }, null],
  [
    'voice',
    { raw: 'https://a.cn/a.m4a__MSG_EXT__{"duration":2}' },
    { type: 'voice', content: 'https://a.cn/a.m4a', extra: { duration: 2 } },
  ],
  [
    'voice',
    { raw: 'https://a.cn/a.m4a', extra: { duration: 3, voiceText: '你好' } },
    { type: 'voice', content: 'https://a.cn/a.m4a', extra: { duration: 3 } },
  ],
  [
    'file',
    { raw: 'https://a.cn/1', extra: { fileName: 'a.pdf', fileSize: 7 } },
    { type: 'file', content: 'https://a.cn/1', extra: { fileName: 'a.pdf', fileSize: 7 } },
  ],
  ['location', { extra: place }, { type: 'location', content: '悉尼', extra: place }],
  ['location', { text: '悉尼' }, { type: 'text', content: '悉尼' }],
  ['location', { text: '[位置]', raw: '悉尼' }, { type: 'text', content: '悉尼' }],
  ['voice', { text: '[语音]' }, null],
  ['chat', { raw: '…' }, null],
])('a favourite %s of %j', (contentType, stored, message) => {
  const content = typeof stored === 'string' ? stored : JSON.stringify(stored);
  expect(parseFavoriteItemToMessage({ contentType, content, displayTitle: '' })).toEqual(message);
});

test.each<[MessageBody, string, Partial<MessageBody>]>([
  [
    { type: 'sticker', content: 'https://a.cn/1.png' },
    '[图片]',
    { type: 'image', content: 'https://a.cn/1.png' },
  ],
  [
    { type: 'sticker', content: '1f44d' },
    emojiMarker('1f44d', true),
    { type: 'text', content: emojiMarker('1f44d', true) },
  ],
  [{ type: 'custom', content: '' }, '[卡片消息]', { type: 'text', content: '[卡片消息]' }],
  [
    { type: 'text', content: '{"type":"product","name":"茶"}' },
    '茶',
    { type: 'text', content: '{"type":"product","name":"茶"}' },
  ],
])('%j is kept as something to look at, and sent as such', (message, text, sent) => {
  const place = { id: '1', combineId: '', sessionType: 0 } as const;
  const kept = favoriteOfMessage({ ...place, ...keptBodyOf(message) });
  expect(JSON.parse(kept.content).text).toBe(text);
  expect(parseFavoriteItemToMessage({ ...kept, displayTitle: '' })).toMatchObject(sent);
});
