import { device } from '../system/device';
import type { PictureDetail } from './pictureDetail.types';

/** Android 9. Before it a picture had to fit into one texture, and else stayed empty. */
const DRAWS_IN_TILES = 28;

export const pictureDetail: PictureDetail =
  device.os === 'ios'
    ? { enlargement: 4 }
    : device.androidApiLevel >= DRAWS_IN_TILES
      ? { enlargement: 1, resizeMethod: 'none' }
      : null;
