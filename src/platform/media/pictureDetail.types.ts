/**
 * How an `Image` keeps all of a picture's pixels. A phone's keeps no more than its place on the screen
 * shows. Null where nothing is left out, or a large picture could not be drawn at all.
 */
export type PictureDetail = {
  /** So many times the size must its place be. It can be drawn smaller by a transform. */
  enlargement: number;
  resizeMethod?: 'none';
} | null;
