import { emojiMarker } from '../../../core/messages/content';
import { previewAddressOf } from './linkPreview';

test.each([
  ['[文](https://a.cn/c) https://b.cn', 'https://a.cn/c'],
  ['[文](https://a.cn/c_(d))。', 'https://a.cn/c_(d)'],
  ['**https://a.cn/c**', 'https://a.cn/c'],
  [`https://a.cn/c${emojiMarker('1f600')}好`, 'https://a.cn/c'],
  ['没有 http:// 链接', null],
])('"%s" previews %s', (content, address) => {
  expect(previewAddressOf(content)).toBe(address);
});
