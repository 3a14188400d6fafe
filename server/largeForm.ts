/**
 * Takes a large form apart. The usual way looks at each of its bytes, while nobody else is answered;
 * here that is done with the headers only, and what lies between them is found by its boundaries.
 */
import { type BodyData, parseBody } from 'hono/utils/body';

const PIECE = 4 * 1024 * 1024;
const MOST_PARTS = 100;
const LONGEST_HEADERS = 16 * 1024;

/** Rejects when it is no whole form. A field that occurs several times is a list. */
export async function readLargeForm(whole: Blob, contentType: string): Promise<BodyData> {
  const boundary = /^multipart\/form-data;.*boundary="?([^";]+)/i.exec(contentType)?.[1];
  if (!boundary) throw new Error('not a form with files');
  const mark = `\r\n--${boundary}`;
  const places = await placesOf(Buffer.from(mark), whole);
  const contents: Blob[] = [];
  let outline = '';
  for (const [index, place] of places.entries()) {
    const start = place + mark.length;
    const end = places[index + 1];
    const head = await bytesOf(whole.slice(start, start + LONGEST_HEADERS));
    if (end === undefined) {
      if (!head.subarray(0, 2).equals(Buffer.from('--'))) throw new Error('the end is missing');
      break;
    }
    const length = head.indexOf('\r\n\r\n') + 4;
    if (length < 4 || start + length > end) throw new Error('a part without headers');
    outline += mark + head.toString('latin1', 0, length) + index;
    contents.push(whole.slice(start + length, end));
  }

  const body = Buffer.from(`${outline.slice(2)}${mark}--\r\n`, 'latin1');
  const headers = { 'Content-Type': contentType };
  const form = await parseBody(new Request('http://form', { method: 'POST', headers, body }), {
    all: true,
  });
  async function filled(value: string | File): Promise<string | File> {
    const content = contents[Number(typeof value === 'string' ? value : await value.text())];
    if (!content) throw new Error('a part without content');
    if (typeof value === 'string') return content.text();
    // Copies nothing: it lies where the whole does.
    return new File([content], value.name, { type: value.type });
  }
  const fields = Object.entries(form).map(async ([name, value]) => [
    name,
    await (Array.isArray(value) ? Promise.all(value.map(filled)) : filled(value)),
  ]);
  return Object.fromEntries(await Promise.all(fields));
}

/** Where the boundaries begin. The first has no line before it. */
async function placesOf(mark: Buffer, whole: Blob): Promise<number[]> {
  const first = await bytesOf(whole.slice(0, mark.length - 2));
  if (!first.equals(mark.subarray(2))) throw new Error('not a form');
  const places = [-2];
  for (let start = 0; start < whole.size; start += PIECE) {
    // One that begins in this piece may end in the next.
    const piece = await bytesOf(whole.slice(start, start + PIECE + mark.length - 1));
    for (let at = piece.indexOf(mark); at !== -1; at = piece.indexOf(mark, at + mark.length)) {
      if (places.push(start + at) > MOST_PARTS) throw new Error('too many parts');
    }
  }
  return places;
}

const bytesOf = async (part: Blob) => Buffer.from(await part.arrayBuffer());
