/** The agent reads and writes documents as plain text, with a little Markdown. */
import type { UmoDocument } from '../../cloud/document/umo';
import { asList, type Fields, isFields } from '../../core/read';

const STAND_INS = new Map([
  ['hardBreak', '\n'],
  ['image', '[图片]'],
  ['video', '[视频]'],
  ['file', '[附件]'],
  ['attachment', '[附件]'],
]);
const LINES = new Set(['paragraph', 'heading', 'codeBlock', 'blockquote', 'listItem', 'tableRow']);
const CELLS = new Set(['tableCell', 'tableHeader']);
const RICH = new Set([
  ...['image', 'table', 'tableRow', 'tableCell', 'tableHeader', 'columns', 'column'],
  ...['video', 'audio', 'file', 'attachment', 'card', 'iframe', 'mermaid', 'blockMath'],
]);

export function extractPlainTextFromDoc(value: unknown): string {
  if (typeof value === 'string') return value;
  if (Array.isArray(value)) return value.map(extractPlainTextFromDoc).join('');
  if (!isFields(value)) return '';
  if (typeof value.text === 'string') return value.text;
  const type = String(value.type);
  const text = STAND_INS.get(type) ?? extractPlainTextFromDoc(asList(value.content));
  if (LINES.has(type)) return `${text}\n`;
  return CELLS.has(type) && text ? `${text} | ` : text;
}

/** Whether something would be lost on the way through plain text. */
export function docHasRichContent(value: unknown): boolean {
  if (Array.isArray(value)) return value.some(docHasRichContent);
  return isFields(value) && (RICH.has(String(value.type)) || docHasRichContent(value.content));
}

export const normalizePlainText = (text: string) =>
  text
    .replaceAll('\r\n', '\n')
    .replace(/[ \t]+(\n?)/g, (blanks, lineBreak) => lineBreak || blanks)
    .replace(/\n{3,}/g, '\n\n')
    .trim();

export function truncatePlainText(text: string, limit: number) {
  const truncated = limit > 0 && text.length > limit;
  return { text: truncated ? text.slice(0, limit) : text, truncated };
}

const FENCE = '```';
const HEADING = /^(#{1,3})\s+(.*)$/s;
const LISTS = [
  { marker: /^[-*]\s+/, type: 'bulletList', attrs: {} },
  { marker: /^\d+[.)]\s+/, type: 'orderedList', attrs: { start: 1 } },
];

export function plainTextToDocContent(text: string): UmoDocument {
  const lines = stripOuterCodeFence(text).split(/\r?\n/);
  const blocks: Fields[] = [];
  let next = 0;
  const takeWhile = (belongs: (line: string) => boolean) => {
    const first = next;
    while (next < lines.length && belongs(lines[next] ?? '')) next += 1;
    return lines.slice(first, next);
  };

  while (next < lines.length) {
    const line = lines[next]?.trim() ?? '';
    const list = LISTS.find(({ marker }) => marker.test(line));
    if (list) {
      const { marker, ...node } = list;
      const content = takeWhile(item => marker.test(item.trim())).map(item => ({
        type: 'listItem',
        content: [paragraphOf(item.trim().replace(marker, ''))],
      }));
      blocks.push({ ...node, content });
      continue;
    }
    next += 1;
    if (isFence(line)) {
      const code = takeWhile(inner => !isFence(inner)).join('\n');
      blocks.push({ type: 'codeBlock', attrs: { language: null }, content: textOf(code) });
      next += 1;
    } else if (line) blocks.push(headingOf(line) ?? paragraphOf(line));
  }
  return { type: 'doc', content: blocks.length > 0 ? blocks : [{ type: 'paragraph' }] };
}

export const paragraphOf = (text: string) => ({ type: 'paragraph', content: textOf(text) });

function headingOf(line: string) {
  const [, marks, text = ''] = HEADING.exec(line) ?? [];
  return marks ? { type: 'heading', attrs: { level: marks.length }, content: textOf(text) } : null;
}

const textOf = (text: string) => (text ? [{ type: 'text', text }] : []);

const isFence = (line: string) => line.trim().startsWith(FENCE);

/** Models like to wrap their whole answer; but a text may also begin and end with code of its own. */
function stripOuterCodeFence(text: string): string {
  const [, tag, inside] = /^```(markdown\b|md\b|text\b)?(.*)```$/is.exec(text.trim()) ?? [];
  if (inside === undefined) return text;
  return tag || !inside.split('\n').some(isFence) ? inside.trim() : text;
}
