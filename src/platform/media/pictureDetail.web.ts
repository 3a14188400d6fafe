import type { PictureDetail } from './pictureDetail.types';

export const pictureDetail: PictureDetail = null;
