import { getSchema } from '@tiptap/core';
import { extensions } from './page.dom/extensions';
import { pack, unpack } from './page.dom/keeping';

test('a picture in the midst of a line shows, and is given back as it was stored', () => {
  const picture = { type: 'image', attrs: { src: 'https://a.example/b.png', width: 40 } };
  const line = { type: 'paragraph', content: [{ type: 'text', text: '见图' }, picture] };
  const schema = getSchema(extensions);
  const doc = schema.nodeFromJSON(pack(schema, { type: 'doc', content: [line] }));
  doc.check();
  const shown = doc.firstChild?.lastChild;
  expect(shown?.type.spec.toDOM?.(shown)).toEqual(['img', picture.attrs]);
  expect(unpack(schema, doc.toJSON()).content).toEqual([line]);
});
