import { createTurns } from './beside/turns';

/** Drawing takes threads on which passwords are checked too. */
const inTurn = createTurns(2);

/** A phone's `Image` decodes no SVG: what the service draws, it sends as PNG. */
export async function toPng(svg: string, { scale = 1 } = {}): Promise<Uint8Array<ArrayBuffer>> {
  // Loading it takes a moment, and most runs of the service draw nothing.
  const { default: sharp } = await import('sharp');
  const picture = sharp(Buffer.from(svg), { density: 72 * scale });
  return new Uint8Array(await inTurn(() => picture.png().toBuffer()));
}
