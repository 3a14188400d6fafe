import { parseFavoriteItemToMessage } from './favoriteMessage';

const file = JSON.stringify({ url: 'https://a.cn/a.mp4', name: 'a.mp4', size: 7, duration: 3 });
const place = { latitude: -33.9, longitude: 151.2, address: '悉尼' };

test.each([
  ['text', 'no JSON', { type: 'text', content: 'no JSON' }],
  ['text', { raw: '', text: '你好' }, { type: 'text', content: '你好' }],
  ['link', { url: 'https://a.cn' }, { type: 'text', content: 'https://a.cn' }],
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
  ['chat', { raw: '…' }, null],
])('a favourite %s of %j', (contentType, stored, message) => {
  const content = typeof stored === 'string' ? stored : JSON.stringify(stored);
  expect(parseFavoriteItemToMessage({ contentType, content, displayTitle: '' })).toEqual(message);
});
