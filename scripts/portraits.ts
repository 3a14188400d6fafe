/** Draws the pictures of the people that the service begins with: `npx tsx scripts/portraits.ts`. */
import { join } from 'node:path';
import sharp from 'sharp';

const EMOJI = join(__dirname, '../node_modules/@lobehub/fluent-emoji-3d/assets');
const PICTURES = join(__dirname, '../server/seedPictures');
const SIZE = 240;

/** Of each the emoji and the calm ground behind it. */
const PORTRAITS = {
  'zhang-wei': ['1f468-1f3fb', '#dbe7f3'],
  'li-na': ['1f469-1f3fb', '#f3e3dc'],
  'wang-fang': ['1f469-1f3fb-200d-1f3a8', '#e6e1f2'],
  'liu-yang': ['1f468-1f3fb-200d-1f4bc', '#dcebe1'],
  'chen-jing': ['1f469-1f3fb-200d-1f4bc', '#f2e9d5'],
  'yang-fan': ['1f9d1-1f3fb', '#d8ebec'],
  'zhao-lei': ['1f9d4-1f3fb-200d-2642-fe0f', '#e7e4dc'],
  'zhou-min': ['1f467-1f3fb', '#f3dfe5'],
  'wu-hao': ['1f466-1f3fb', '#e0e6f4'],
};

async function main(): Promise<void> {
  for (const [name, [emoji = '', background = '']] of Object.entries(PORTRAITS)) {
    // Whoever holds something is drawn to the waist: nearer, and cut off below, faces are alike.
    const isFigure = emoji.includes('-200d-1f');
    const width = isFigure ? SIZE * 1.4 : SIZE * 0.8;
    const visible = Math.min(width, SIZE);
    const face = await sharp(join(EMOJI, `${emoji}.webp`))
      .resize(width)
      .extract({ left: (width - visible) / 2, top: 0, width: visible, height: visible })
      .toBuffer();
    await sharp({ create: { width: SIZE, height: SIZE, channels: 3, background } })
      .composite([{ input: face, gravity: isFigure ? 'south' : 'centre' }])
      .jpeg({ quality: 85 })
      .toFile(join(PICTURES, `${name}.jpg`));
  }
}

main();
