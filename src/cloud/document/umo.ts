/** The tree of a document as the desktop client stores it, and what of it a phone can edit. */
import { asFields, asList, type Fields, isFields } from '../../core/read';
import { isTooDeep } from './limits';

/**
 * Its `content` is a list of nodes {type, attrs?, content?, marks?, text?}. Other programs write
 * them too, so nothing below the root is taken for granted.
 */
export type UmoDocument = Fields & { readonly type: 'doc' };

export const EMPTY_DOCUMENT: UmoDocument = { type: 'doc', content: [] };

const NODE_TYPES = new Set([
  ...['doc', 'paragraph', 'text', 'heading', 'blockquote', 'codeBlock', 'hardBreak', 'image'],
  ...['bulletList', 'orderedList', 'listItem', 'taskList', 'taskItem'],
  ...['table', 'tableRow', 'tableCell', 'tableHeader', 'columnContainer', 'column'],
]);
const MARK_TYPES = new Set([
  ...['bold', 'italic', 'strike', 'underline', 'code'],
  ...['link', 'textStyle', 'highlight'],
]);
const PREVIEW_ONLY_TYPES = new Set(['mention', 'callout', 'details', 'pageBreak', 'columnBlock']);

export const asUmoDocument = (value: unknown): UmoDocument | undefined =>
  isFields(value) && value.type === 'doc' && !isTooDeep(value)
    ? { ...value, type: 'doc' }
    : undefined;

export function parseUmoDocument(text: string): UmoDocument | undefined {
  try {
    return asUmoDocument(JSON.parse(text));
  } catch {
    return undefined;
  }
}

export const isSameDocument = (one: UmoDocument, other: UmoDocument) =>
  one === other || JSON.stringify(one) === JSON.stringify(other);

/** Alike from every server: some write it anew, in another order and with null for what is missing. */
export const comparableText = (document: UmoDocument) =>
  JSON.stringify(document, (_, part) =>
    isFields(part)
      ? Object.keys(part)
          .filter(name => (part[name] ?? null) !== null)
          .sort()
          .map(name => [name, part[name]])
      : part,
  );

/** Node types, "mark:" with a mark's type, and "textAlign:distributed"; each once, sorted. */
export function findUnsupportedUmoTypes(document: unknown): string[] {
  const found = new Set<string>();
  const waiting = [document];
  // The list grows while it is walked.
  for (const node of waiting) {
    if (!isFields(node)) continue;
    if (isOutside(NODE_TYPES, node)) found.add(String(node.type));
    if (asFields(node.attrs).textAlign === 'distributed') found.add('textAlign:distributed');
    for (const mark of asList(node.marks).filter(isFields)) {
      if (isOutside(MARK_TYPES, mark)) found.add(`mark:${mark.type}`);
    }
    for (const child of asList(node.content)) waiting.push(child);
  }
  return [...found].sort();
}

export const findPreviewOnlyUmoTypes = (document: unknown) =>
  findUnsupportedUmoTypes(document).filter(type => PREVIEW_ONLY_TYPES.has(type));

export const getMobileEditorSupportStatus = (document: unknown) =>
  findUnsupportedUmoTypes(document).length > 0 ? 'preview' : 'editable';

/** A copy without unsupported nodes and marks; null for such a node itself. Attributes all stay. */
export function sanitizeUmoContent(node: unknown): unknown {
  if (!isFields(node)) return node;
  if (isOutside(NODE_TYPES, node)) return null;
  const { content, marks } = node;
  return {
    ...node,
    ...(Array.isArray(content) && {
      content: content.map(sanitizeUmoContent).filter(child => child !== null),
    }),
    ...(Array.isArray(marks) && {
      marks: marks.filter(mark => isFields(mark) && !isOutside(MARK_TYPES, mark)),
    }),
  };
}

const isOutside = (types: ReadonlySet<string>, { type }: Fields) =>
  typeof type === 'string' && !types.has(type);
