import { asFields, asList } from '../../core/read';
import {
  docHasRichContent,
  extractPlainTextFromDoc,
  normalizePlainText,
  paragraphOf,
  plainTextToDocContent,
} from './plainText';

test('tables and pictures are read as text, and found however deep they lie', () => {
  const node = (type: string, ...content: object[]) => ({ type, content });
  const row = node(
    'tableRow',
    node('tableCell', { text: 'a' }),
    node('tableCell'),
    node('tableCell', { text: 'b' }),
  );
  const list = (item: object) => node('bulletList', node('listItem', item));
  const picture = list(node('paragraph', { text: '见' }, node('image')));
  expect(normalizePlainText(extractPlainTextFromDoc([picture, row]))).toBe('见[图片]\n\na | b |');
  expect([picture, list(paragraphOf('字'))].map(docHasRichContent)).toEqual([true, false]);
});

test.each([
  ['  ', ['paragraph:']],
  ['```Markdown\n# 题\r\n- a\n* b\n```', ['heading:题', 'bulletList:a b']],
  ['```\n一\n二\n```', ['paragraph:一', 'paragraph:二']],
  [
    '- a\n\n- b\n3) c\n7. d\n#### e',
    ['bulletList:a', 'bulletList:b', 'orderedList:c d', 'paragraph:#### e'],
  ],
  ['```js\na()\n```\n说明\n```\nb()\n```', ['codeBlock:a()', 'paragraph:说明', 'codeBlock:b()']],
  ['前\n```\n- a', ['paragraph:前', 'codeBlock:- a']],
])('%j becomes %j', (text, blocks) => {
  const outline = asList(plainTextToDocContent(text).content).map(
    block =>
      `${asFields(block).type}:${extractPlainTextFromDoc(block).trim().replace(/\n+/g, ' ')}`,
  );
  expect(outline).toEqual(blocks);
});
