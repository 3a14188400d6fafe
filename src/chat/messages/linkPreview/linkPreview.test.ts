import { emojiMarker } from '../../../core/messages/content';
import { previewAddressOf } from './linkPreview';

test.each([
  ['markdown', '[文](https://a.cn/c) https://b.cn', 'https://a.cn/c'],
  ['markdown', '[文](https://a.cn/c_(d))。', 'https://a.cn/c_(d)'],
  ['text', `https://a.cn/c${emojiMarker('1f600')}好`, 'https://a.cn/c'],
  ['text', '没有 http:// 链接', null],
] as const)('the %s "%s" previews %s', (kind, content, address) => {
  expect(previewAddressOf(kind, content)).toBe(address);
});
