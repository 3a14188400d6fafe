/** Writes a JPEG of the picture, in its own proportions, whose shorter side is at most `side`. */
export type WriteThumbnail = (
  picture: string,
  thumbnail: string,
  options: { side: number; quality: number },
) => Promise<void>;
