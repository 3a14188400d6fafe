/** The HTML of articles and agreements, made so that texts hold only what a text can. */
import { type ChildNode, Element, isTag, isText } from 'domhandler';
import { parseDocument } from 'htmlparser2';

const BLOCKS = new Set([
  ...['p', 'div', 'section', 'article', 'figure', 'blockquote', 'ul', 'ol', 'li', 'img'],
  ...['main', 'header', 'footer', 'nav', 'aside', 'form', 'center', 'address', 'pre', 'hr'],
  ...['table', 'caption', 'tr', 'th', 'td', 'dl', 'dt', 'dd', 'figcaption'],
  ...['h1', 'h2', 'h3', 'h4', 'h5', 'h6'],
]);
/** They are their content. */
const GROUPS = new Set(['html', 'body', 'thead', 'tbody', 'tfoot']);
const INVISIBLE = new Set(['script', 'style', 'head', 'title', 'template']);

/** Blocks stand only in blocks, and each row of a table has all its columns. */
export const parseHtml = (html: string) => parseDocument(html).children.flatMap(tidy);

/** Blocks stand alone; neighbouring other nodes make one paragraph. */
export function partsOf(nodes: readonly ChildNode[]): (Element | ChildNode[])[] {
  const parts: (Element | ChildNode[])[] = [];
  for (const node of nodes) {
    const last = parts.at(-1);
    if (isBlock(node)) parts.push(node);
    else if (Array.isArray(last)) last.push(node);
    else if (!isBlank(node)) parts.push([node]);
  }
  return parts;
}

/** How many a table's cell takes up. */
export const columnsOf = (cell: ChildNode) => (isTag(cell) && Number(cell.attribs.colspan)) || 1;

const isBlock = (node: ChildNode): node is Element => isTag(node) && BLOCKS.has(node.name);
const isBlank = (node: ChildNode) => isText(node) && !node.data.trim();

function tidy(node: ChildNode): ChildNode[] {
  if (!isTag(node)) return isText(node) ? [node] : [];
  if (INVISIBLE.has(node.name)) return [];
  const children = node.children.flatMap(tidy);
  if (GROUPS.has(node.name)) return children;
  if (node.name === 'table') fillRows(children);
  if (node.name === 'th') return [withChildren(node, within(new Element('b', {}), children))];
  return isBlock(node) ? [withChildren(node, children)] : within(node, children);
}

/** What stands around blocks, a link for instance, goes into each of them. */
function within(outer: Element, nodes: ChildNode[]): ChildNode[] {
  if (!nodes.some(isBlock)) return [withChildren(outer, nodes)];
  return nodes.map(node => {
    if (isBlock(node)) return withChildren(node, within(outer, node.children));
    return isBlank(node) ? node : withChildren(outer, [node]);
  });
}

const withChildren = ({ name, attribs }: Element, children: ChildNode[]) =>
  new Element(name, attribs, children);

/** Each row is laid out by itself: it gets an empty cell where one from above reaches into it. */
function fillRows(table: readonly ChildNode[]): void {
  const rows = table.filter(isTag).filter(({ name }) => name === 'tr');
  for (const row of rows) row.children = row.children.filter(child => !isBlank(child));
  rows.forEach((row, index) => {
    let column = 0;
    for (const cell of row.children.filter(isTag)) {
      const { colspan = '', rowspan } = cell.attribs;
      for (const { children } of rows.slice(index + 1, index + Number(rowspan))) {
        children.splice(placeAt(column, children), 0, new Element('td', { colspan }));
      }
      column += columnsOf(cell);
    }
  });
}

function placeAt(column: number, cells: readonly ChildNode[]): number {
  let end = 0;
  const place = cells.findIndex(cell => {
    end += columnsOf(cell);
    return end > column;
  });
  return place < 0 ? cells.length : place;
}
