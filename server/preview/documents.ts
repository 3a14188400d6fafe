/** What a file looks like in a page. Runs beside the service: a small file can unpack to anything. */
import { readFile, stat } from 'node:fs/promises';
import { html, raw } from 'hono/html';

const LARGEST_FILE = 20 * 1024 * 1024;
/** With the pictures of a Word document. */
const LARGEST_PAGE = 30_000_000;
const MAX_CHARACTERS = 500_000;
const MAX_ROWS = 2000;
const MAX_COLUMNS = 100;

/** Markup; undefined when it is too much for a page. Rejects a file that is not of its type. */
export async function render(path: string, extension: string): Promise<string | undefined> {
  if ((await stat(path)).size > LARGEST_FILE) return undefined;
  const convert = extension === 'docx' ? word : extension === 'xlsx' ? excel : text;
  const markup = String(await convert(await readFile(path)));
  return markup.length > LARGEST_PAGE ? undefined : markup;
}

async function text(file: Buffer) {
  const content = decode(file);
  const isCut = content.length > MAX_CHARACTERS;
  return html`<pre>${content.slice(0, MAX_CHARACTERS)}</pre>${isCut && CUT}`;
}

/** Windows in China still writes GBK. */
function decode(file: Buffer): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(file);
  } catch {
    return new TextDecoder('gb18030').decode(file);
  }
}

async function word(buffer: Buffer) {
  const { default: mammoth } = await import('mammoth');
  // A document's own style map could name any element.
  const { value } = await mammoth.convertToHtml({ buffer }, { includeEmbeddedStyleMap: false });
  // Its texts are escaped, but its links lead anywhere, also to scripts.
  return html`<article>${raw(value.replaceAll(/<a [^>]*>/g, '<a>'))}</article>`;
}

async function excel(file: Buffer) {
  const { default: readSheets } = await import('read-excel-file/node');
  // A sheet that is a chart has no data.
  const sheets = (await readSheets(file)).map(({ sheet, data = [] }) => {
    const rows = data.slice(0, MAX_ROWS).map(row => {
      const cells = row.slice(0, MAX_COLUMNS).map(cell => html`<td>${cellText(cell)}</td>`);
      return html`<tr>${cells}</tr>`;
    });
    const isCut = data.length > MAX_ROWS || data.some(row => row.length > MAX_COLUMNS);
    return html`<h2>${sheet}</h2><div class="sheet"><table>${rows}</table></div>${isCut && CUT}`;
  });
  return html`${sheets}`;
}

/** A sheet's dates have no zone, and are read as UTC. */
function cellText(cell: unknown): string {
  if (!(cell instanceof Date)) return String(cell ?? '');
  // Of a number that is too large for a date, spreadsheets show no more.
  if (Number.isNaN(cell.getTime())) return '#####';
  return cell.toISOString().slice(0, 16).replace('T', ' ').replace(' 00:00', '');
}

const CUT = html`<p class="note">内容过长，只显示了开头部分。请下载后查看全部。</p>`;
