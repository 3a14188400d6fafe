import { getSchema } from '@tiptap/core';
import { TableMap } from '@tiptap/pm/tables';
import { extensions } from './page.dom/extensions';
import { pack, unpack } from './page.dom/keeping';

const schema = getSchema(extensions);

test('a picture in the midst of a line shows, and is given back as it was stored', () => {
  const picture = { type: 'image', attrs: { src: 'https://a.example/b.png', width: 40 } };
  const line = { type: 'paragraph', content: [{ type: 'text', text: '见图' }, picture] };
  const doc = schema.nodeFromJSON(pack(schema, { type: 'doc', content: [line] }));
  doc.check();
  const shown = doc.firstChild?.lastChild;
  expect(shown?.type.spec.toDOM?.(shown)).toEqual(['img', picture.attrs]);
  expect(unpack(schema, doc.toJSON()).content).toEqual([line]);
});

test('a document that says null for what its parts do not have opens, and keeps its tables', () => {
  const cell = '{"type":"tableCell","attrs":{"colspan":null,"rowspan":null},"content":null}';
  const row = `{"type":"tableRow","attrs":null,"marks":null,"content":[${cell}]}`;
  const stored = JSON.parse(`{"type":"table","content":[${row}]}`);
  const table = schema.nodeFromJSON(pack(schema, stored));
  expect(TableMap.get(table)).toMatchObject({ width: 1, height: 1 });
});

test('a heading made here says its level, a link its address alone, and what was stored without stays so', () => {
  const stored = { type: 'heading', content: [{ type: 'text', text: '议程' }] };
  const made = schema.node('heading', { level: 1 }, schema.text('议程')).toJSON();
  expect(unpack(schema, made)).toEqual({ ...stored, attrs: { level: 1 } });
  const attrs = { href: 'https://a.example' };
  expect(unpack(schema, schema.mark('link', attrs).toJSON())).toEqual({ type: 'link', attrs });
  expect(unpack(schema, schema.nodeFromJSON(pack(schema, stored)).toJSON())).toEqual(stored);
});
