/** A document's tree as plain text, and as HTML in which nothing of its writer's can run. */
import { asFields, asList, asNumber, asText, type Fields } from '../../src/core/read';

const TAGS = new Map(
  Object.entries({
    blockquote: 'blockquote',
    bulletList: 'ul',
    listItem: 'li',
    tableRow: 'tr',
    columnContainer: 'div',
    column: 'div',
    callout: 'aside',
  }),
);
const MARK_TAGS = new Map(
  Object.entries({ bold: 'strong', italic: 'em', strike: 's', underline: 'u', code: 'code' }),
);
const TEXT_BLOCKS: unknown[] = ['paragraph', 'heading', 'codeBlock'];

const LINK = /^(https?:\/\/|mailto:|tel:)/i;
const PICTURE = /^(https:\/\/|data:image\/(png|jpeg|gif|webp);base64,)/i;
const COLOR = /^(#[\da-f]{3,8}|[a-z]{3,20}|(rgb|hsl)a?\([\d\s.,%]+\))$/i;
const ALIGNMENT = /^(center|right|justify)$/;

export const plainTextOf = (document: Fields) => textIn(document).trim();

export function picturesIn(node: Fields): string[] {
  const source = node.type === 'image' && asText(asFields(node.attrs).src);
  return source ? [source] : childrenOf(node).flatMap(picturesIn);
}

/** Nodes and marks, however they lie within each other. */
export const partsIn = (node: Fields): number =>
  childrenOf(node).reduce((sum, child) => sum + partsIn(child), 1 + asList(node.marks).length);

/** Asks for each picture where it is to come from. Of an unknown node only what is in it shows. */
export function toHtml(node: Fields, sourceOf = (stored: string) => stored): string {
  const attrs = asFields(node.attrs);
  const inner = childrenOf(node)
    .map(child => toHtml(child, sourceOf))
    .join('');
  const aligned = styled('text-align', attrs.textAlign, ALIGNMENT);
  switch (node.type) {
    case 'text':
      return asList(node.marks).map(asFields).reduce(marked, escaped(node.text));
    case 'paragraph':
      return tag('p', inner || '<br>', aligned);
    case 'heading':
      return tag(`h${Math.min(count(attrs.level), 6)}`, inner, aligned);
    case 'hardBreak':
      return '<br>';
    case 'codeBlock':
      return tag('pre', tag('code', inner));
    case 'orderedList':
      return tag('ol', inner, ` start="${count(attrs.start)}"`);
    case 'taskList':
      return tag('ul', inner, ' data-type="taskList"');
    case 'taskItem': {
      const box = `<input type="checkbox" disabled${attrs.checked === true ? ' checked' : ''}>`;
      return tag('li', tag('label', box) + tag('div', inner));
    }
    case 'table':
      return tag('div', tag('table', inner), ' class="umo-table-wrap"');
    case 'tableCell':
    case 'tableHeader': {
      const spans = ` colspan="${count(attrs.colspan)}" rowspan="${count(attrs.rowspan)}"`;
      return tag(node.type === 'tableCell' ? 'td' : 'th', inner, spans);
    }
    case 'image': {
      const source = sourceOf(asText(attrs.src) ?? '');
      if (!PICTURE.test(source)) return tag('p', '[图片]');
      return `<img src="${escaped(source)}" alt="${escaped(attrs.alt)}">`;
    }
    case 'mention':
      return `@${escaped(attrs.label)}`;
    default: {
      const name = TAGS.get(asText(node.type) ?? '');
      return name ? tag(name, inner) : inner;
    }
  }
}

function marked(inner: string, mark: Fields): string {
  const { href, color } = asFields(mark.attrs);
  // The style sheet of documents reads `--color`.
  if (mark.type === 'textStyle') return tag('span', inner, styled('--color', color, COLOR));
  if (mark.type === 'highlight') return tag('mark', inner, styled('background', color, COLOR));
  if (mark.type === 'link' && LINK.test(asText(href) ?? '')) {
    return tag('a', inner, ` href="${escaped(href)}" rel="noreferrer"`);
  }
  const name = MARK_TAGS.get(asText(mark.type) ?? '');
  return name ? tag(name, inner) : inner;
}

function textIn(node: Fields): string {
  if (node.type === 'hardBreak') return '\n';
  const text = asText(node.text) ?? childrenOf(node).map(textIn).join('');
  return TEXT_BLOCKS.includes(node.type) ? `${text}\n` : text;
}

const childrenOf = (node: Fields) => asList(node.content).map(asFields);

const tag = (name: string, inner: string, attributes = '') =>
  `<${name}${attributes}>${inner}</${name}>`;

const styled = (property: string, value: unknown, allowed: RegExp) =>
  allowed.test(asText(value) ?? '') ? ` style="${property}:${value}"` : '';

const count = (value: unknown) => Math.max(Math.trunc(asNumber(value) ?? 1), 1);

const escaped = (value: unknown) =>
  (asText(value) ?? '').replace(/[&<>"']/g, mark => `&#${mark.charCodeAt(0)};`);
