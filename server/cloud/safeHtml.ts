import { parseUmoDocument } from '../../src/cloud/document/umo';
import type { Context } from '../context';
import { objectsOf } from '../objects/objects';
import { processed } from '../objects/processing';
import type { Text } from './documents';
import { picturesIn, toHtml } from './render';

/** The preview loads no picture over plain HTTP, so those of the own store come within the text. */
export async function safeHtmlOf(context: Context, { contentJson }: Text): Promise<string> {
  const document = parseUmoDocument(contentJson) ?? {};
  const inlined = new Map<string, string>();
  for (const address of new Set(picturesIn(document))) {
    const file = objectsOf(context).fileAt(address);
    const jpeg = file && (await processed(file, 'image/resize,w_1200'));
    if (jpeg)
      inlined.set(address, `data:image/jpeg;base64,${Buffer.from(jpeg).toString('base64')}`);
  }
  return toHtml(document, inlined);
}
