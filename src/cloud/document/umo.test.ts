import { readDocumentFile, writeDocumentFile } from './documentFile';
import { limitBrokenBy } from './limits';
import { findUnsupportedUmoTypes } from './umo';

const text = (...marks: unknown[]) => ({ type: 'text', text: '字', marks });
const spread = { type: 'paragraph', attrs: { textAlign: 'distributed' } };
const mixed = {
  type: 'doc',
  content: [
    { type: 'details', content: [{ type: 'callout' }, { type: 'callout' }] },
    { ...spread, content: [text({ type: 'bold' }, { type: 'sup' }, {}, null)] },
  ],
};

test('what a phone cannot edit is named once, also inside of what it cannot edit', () => {
  expect(findUnsupportedUmoTypes(mixed)).toEqual([
    'callout',
    'details',
    'mark:sup',
    'textAlign:distributed',
  ]);
});

test('a document file is read without just those nodes and marks', () => {
  const file = writeDocumentFile(JSON.stringify(mixed));
  expect(file).toMatch(/^\{\n {2}"type": "doc",.*"字".*\n\}\n$/s);
  expect(readDocumentFile(file)).toEqual({
    type: 'doc',
    content: [{ ...spread, content: [text({ type: 'bold' }, {})] }],
  });
});

test.each([
  ['no JSON', '<html>'],
  ['a list', '[]'],
  ['another root', '{"type":"paragraph"}'],
  ['a tree 1,000 deep', `${'{"type":"doc","content":['.repeat(1000)}${']}'.repeat(1000)}`],
])('%s is no document file', (_, file) => {
  expect(readDocumentFile(file)).toBeUndefined();
});

const row = (...colspans: unknown[]) => ({
  type: 'tableRow',
  content: colspans.map(colspan => ({ type: 'tableCell', attrs: { colspan } })),
});
const quotes = (depth: number): object =>
  depth === 0 ? {} : { type: 'blockquote', content: [quotes(depth - 1)] };

test.each([
  ['a wide table', row(500, 500), undefined],
  ['a cell too wide', row(1001), '表格'],
  ['its width as a text', row('300000'), '表格'],
  ['many wide cells', row(500, 500, 1), '表格'],
  ['quotes in quotes', quotes(90), undefined],
  ['too many of them', quotes(100), '层级'],
])('%s', (_, block, limit) => {
  const broken = limitBrokenBy({ type: 'doc', content: [block] });
  expect(broken).toEqual(limit && expect.stringContaining(limit));
});
