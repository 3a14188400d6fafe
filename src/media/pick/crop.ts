import type { Size } from '../../platform/media/pictures.types';

/** The largest square in the middle of a picture. */
export function centredSquare({ width, height }: Size) {
  const side = Math.min(width, height);
  return {
    x: Math.floor((width - side) / 2),
    y: Math.floor((height - side) / 2),
    width: side,
    height: side,
  };
}
