export interface ThumbnailLayout {
  width: number;
  height: number;
  resizeMode: 'cover' | 'contain';
}

const [WIDEST, HIGHEST, NARROWEST] = [180, 240, 100];

/** A picture's box in a chat, from its pixels: known before it has loaded, so that nothing jumps. */
export function calculateImageThumbnailLayout(width = 0, height = 0): ThumbnailLayout {
  if (![width, height].every(side => side > 0 && Number.isFinite(side))) {
    return { width: WIDEST, height: WIDEST, resizeMode: 'cover' };
  }
  const ratio = width / height;
  if (ratio > WIDEST / NARROWEST) return { width: WIDEST, height: NARROWEST, resizeMode: 'cover' };
  if (ratio < NARROWEST / HIGHEST)
    return { width: NARROWEST, height: HIGHEST, resizeMode: 'cover' };
  const scale = Math.min(WIDEST / width, HIGHEST / height);
  return {
    width: Math.round(width * scale),
    height: Math.round(height * scale),
    resizeMode: 'contain',
  };
}
