/** Runs beside the service: a small file can hold a picture that takes minutes to draw. */
import sharp from 'sharp';

export interface Fit {
  width: number;
  height: number;
  quality: number;
}

// Whatever a file calls itself, a drawing in it would be carried out like a program.
sharp.block({ operation: ['VipsForeignLoad'] });
sharp.unblock({
  operation: ['Jpeg', 'Png', 'Webp', 'Nsgif', 'Tiff', 'Heif'].map(name => `VipsForeignLoad${name}`),
});

/** A JPEG. Rejects what is no picture of pixels. */
export const shrink = (picture: string | Uint8Array, { width, height, quality }: Fit) =>
  sharp(picture)
    .autoOrient()
    .resize(width, height, { fit: 'inside', withoutEnlargement: true })
    .flatten({ background: '#fff' })
    .jpeg({ quality })
    .toBuffer();
