import {
  type IncomingShareItem,
  MAX_SHARE_ITEM_BYTES,
  validateIncomingShareItems,
} from './shareItems';
import { readShareTask } from './shareTask';

const file = (over: Partial<IncomingShareItem> = {}): IncomingShareItem => ({
  id: '1',
  localUri: 'file:///a',
  displayName: 'a',
  mimeType: '',
  size: 1,
  mediaKind: 'file',
  status: 'pending',
  ...over,
});
const text = (content: string) => file({ mediaKind: 'text', content });
const largest = file({ size: MAX_SHARE_ITEM_BYTES });

test.each([
  [Array(10).fill(file()), '一次最多分享9项'],
  [[file({ size: MAX_SHARE_ITEM_BYTES + 1 })], '单个文件不能超过200MB'],
  [[largest, largest, largest], '总大小不能超过500MB'],
  [[text(' \n')], '分享文本不能为空'],
  [[text('字'.repeat(34_134))], '单条文本不能超过100KB'],
])('what is too much is refused in words (%#)', (items, reason) => {
  expect(() => validateIncomingShareItems(items)).toThrow(reason);
});

test.each([
  [file({ displayName: 'C:\\照片\\a.HEIC', size: MAX_SHARE_ITEM_BYTES }), 'a.HEIC', 'image'],
  [file({ displayName: '../..', mimeType: ' Video/MP4' }), '未命名文件', 'video'],
  [file({ displayName: '\u0000\u007f' }), '未命名文件', 'file'],
  [text(' tel:10086 '), '链接', 'url'],
  [text('https://a.cn 看看'), '文本', 'text'],
  [text('字'.repeat(34_133)), '文本', 'text'],
])('an item gets a clean name and its kind (%#)', (item, displayName, mediaKind) => {
  expect(validateIncomingShareItems([item])).toMatchObject([{ displayName, mediaKind }]);
});

test('a stored task is read back only when it is whole', () => {
  const task = { id: 't', createdAt: 1, status: 'sending', items: [file()] };
  expect(readShareTask({ ...task, target: { id: 7 } })).toMatchObject({
    ...task,
    target: undefined,
  });
  for (const broken of [{ status: 'new' }, { items: [file(), null] }, { items: [] }]) {
    expect(readShareTask({ ...task, ...broken })).toBeNull();
  }
});
