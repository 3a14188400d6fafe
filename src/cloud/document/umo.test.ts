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

const row = (colspan: unknown, rowspan = 1) => ({
  type: 'tableRow',
  content: [{ type: 'tableCell', attrs: { colspan, rowspan } }],
});
const table = (...rows: object[]) => ({ type: 'table', content: rows });
const quotes = (depth: number): object =>
  depth === 0 ? {} : { type: 'blockquote', content: [quotes(depth - 1)] };

test.each([
  ['a wide table', table(row(1000), row(1000)), undefined],
  ['a cell too wide', table(row(1001)), '跨度'],
  ['its width as a text', table(row('300000')), '跨度'],
  ['cells that push the next row aside', table(row(600, 2), row(600)), '跨度'],
  ['cells that end above it', table(row(600, 2), row(400), row(600)), undefined],
  ['a long table with a wide heading', table(row(11), ...Array(1000).fill(row(1))), undefined],
  ['a heading far too wide for it', table(row(12), ...Array(1000).fill(row(1))), '相差'],
  ['quotes in quotes', quotes(90), undefined],
  ['too many of them', quotes(100), '层级'],
])('%s', (_, block, limit) => {
  const broken = limitBrokenBy({ type: 'doc', content: [block] });
  expect(broken).toEqual(limit && expect.stringContaining(limit));
});
