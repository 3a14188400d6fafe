export interface Size {
  width: number;
  height: number;
}

export interface PictureFile extends Size {
  path: string;
}

interface ResizeOptions extends Size {
  /** The part of the original to take, in its pixels; all of it by default. */
  crop?: Size & { x: number; y: number };
  /** From 0 to 1. */
  quality: number;
}

/** Pictures in `files`, turned upright. What is no picture rejects. */
export interface Pictures {
  sizeOf(path: string): Promise<Size>;
  /** Writes a new JPEG into the cache directory. */
  resize(path: string, options: ResizeOptions): Promise<PictureFile>;
}
