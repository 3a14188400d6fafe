/**
 * The editor drops the attributes that it doesn't know, and empties a document for one unknown node.
 * So each node and mark carries what was stored of it in a hidden attribute, and gives it back.
 */
import { Extension, type JSONContent, Mark, Node } from '@tiptap/core';
import type { Schema } from '@tiptap/pm/model';
import { asFields, asText } from '../../../core/read';
import { asSpan } from '../../document/limits';

type Role = 'block' | 'inline' | 'mark';

const box = (group: 'block' | 'inline') =>
  Node.create({
    name: `${group}Box`,
    group,
    inline: group === 'inline',
    atom: true,
    renderHTML({ node }) {
      const { type, attrs } = asFields(node.attrs.kept?.whole);
      const { src, alt, width } = asFields(attrs);
      // Other programs put pictures also into the midst of a line.
      if (type === 'image' && asText(src)) return ['img', { src, alt, width }];
      return [group === 'inline' ? 'span' : 'p', '[不支持的内容]'];
    },
  });

export const keepers = [
  box('block'),
  box('inline'),
  Mark.create({ name: 'markBox', excludes: '', inclusive: false, renderHTML: () => ['span', 0] }),
  Extension.create({
    name: 'keeper',
    addGlobalAttributes() {
      const types = this.extensions.map(({ name }) => name).filter(name => name !== 'text');
      const kept = { default: null, rendered: false, keepOnSplit: false, parseHTML: () => null };
      return [{ types, attributes: { kept } }];
    },
  }),
];

/** From the stored form to the editor's. */
export function pack(schema: Schema, stored: JSONContent, role: Role = 'block'): JSONContent {
  // Servers that write it anew may say null for what is missing.
  const { type = '', content, marks, text, ...rest } = stored;
  const node = role === 'mark' ? undefined : schema.nodes[type];
  const isKnown = role === 'mark' ? type in schema.marks : node?.isInline === (role === 'inline');
  if (!isKnown) return { type: `${role}Box`, attrs: { kept: { whole: stored } } };

  const children = (content ?? [])
    // The editor can hold no empty text.
    .filter(child => child && !(child.type === 'text' && !child.text))
    .map(child => pack(schema, child, node?.inlineContent ? 'inline' : 'block'));
  const { colspan, rowspan } = asFields(rest.attrs);
  // The editor deletes a table whose cells span nothing, at the first key in it.
  const spans = node?.spec.tableRole?.endsWith('cell') && {
    colspan: asSpan(colspan),
    rowspan: asSpan(rowspan),
  };
  return {
    type,
    text,
    attrs: { ...rest.attrs, ...spans, kept: { type, ...rest } },
    marks: (marks ?? []).filter(Boolean).map(mark => ({ type: '', ...pack(schema, mark, 'mark') })),
    // An empty document, quote or cell needs a paragraph for the cursor to stand in.
    content:
      children.length > 0 || node?.isText ? children : node?.createAndFill()?.toJSON().content,
  };
}

/**
 * And back. An attribute that was not stored stays away while it has its default. What is new has all
 * of them: other programs need not know that a heading without a level is of the first.
 */
export function unpack(schema: Schema, edited: JSONContent): JSONContent {
  const { type = '', text, marks, content, attrs: { kept, ...current } = {} } = edited;
  if (kept?.whole) return kept.whole;
  const isNew = kept?.type !== type;
  const stored: JSONContent = isNew ? {} : kept;
  const known = (schema.nodes[type] ?? schema.marks[type])?.spec.attrs;
  const attrs = { ...stored.attrs };
  for (const [name, value] of Object.entries(current)) {
    if (name in attrs || value !== (isNew ? null : known?.[name]?.default)) attrs[name] = value;
  }
  return {
    type,
    ...stored,
    attrs: Object.keys(attrs).length > 0 ? attrs : stored.attrs,
    content: content?.map(child => unpack(schema, child)),
    marks: marks?.map(mark => unpack(schema, mark)) as JSONContent['marks'],
    text,
  };
}
