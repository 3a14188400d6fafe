import { parseUmoDocument } from '../../src/cloud/document/umo';
import type { Context } from '../context';
import { objectsOf } from '../objects/objects';
import { processed } from '../objects/processing';
import type { Text } from './documents';
import { picturesIn, toHtml } from './render';

/** Of pictures, in a page. A text may name the same one as often as it likes. */
const MOST_CHARACTERS = 20_000_000;
const MOST_PICTURES = 200;

/** The preview loads no picture over plain HTTP, so those of the own store come within the text. */
export async function safeHtmlOf(context: Context, { contentJson }: Text): Promise<string> {
  const document = parseUmoDocument(contentJson) ?? {};
  const inlined = new Map<string, string>();
  for (const address of new Set(picturesIn(document))) {
    if (inlined.size === MOST_PICTURES) break;
    const file = objectsOf(context).fileAt(address);
    const jpeg = file && (await processed(file, 'image/resize,w_1200'));
    if (jpeg)
      inlined.set(address, `data:image/jpeg;base64,${Buffer.from(jpeg).toString('base64')}`);
  }

  let room = MOST_CHARACTERS;
  return toHtml(document, stored => {
    const picture = inlined.get(stored);
    if (!picture) return stored;
    room -= picture.length;
    return room > 0 ? picture : '';
  });
}
