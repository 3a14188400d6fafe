import { files } from '../storage/files.web';
import { pictures, scaled } from './pictures.web';

/** The shorter side: a chat's bubble on a screen of two pixels a point. */
const SMALL = 400;

/** A browser decodes a picture in full for any view, and the page stands still meanwhile. */
export const showSmall: typeof files.show = async path => {
  const { width, height } = await pictures.sizeOf(path);
  const scale = SMALL / Math.min(width, height);
  if (scale >= 1) return files.show(path);
  const size = { width: Math.round(width * scale), height: Math.round(height * scale) };
  const uri = URL.createObjectURL(await scaled(path, { ...size, quality: 0.8 }));
  return { uri, release: () => URL.revokeObjectURL(uri) };
};
