/** A copy of what was picked, which belongs to the app. */
export interface Picked {
  /** In the cache directory of `files`. */
  path: string;
  name?: string;
  /** Bytes. */
  size?: number;
  mimeType?: string;
  /** Pixels, where the picker knows them. */
  width?: number;
  height?: number;
  /** Seconds, where the picker knows them. */
  duration?: number;
}

export interface Checked {
  /**
   * Throws to refuse the choice before it is copied, which for large files takes long. Not asked
   * where the system makes the copies itself.
   */
  check?(chosen: readonly { size: number }[]): void;
}

export interface AlbumOptions extends Checked {
  /**
   * Copies are being made, which for videos takes long. A phone says so when it opens the album: that
   * covers the app until then.
   */
  onCopying?(): void;
  /** A browser's dialog knows no limit: there, more than these may come. */
  limit: number;
  withVideos?: boolean;
  /** Lets the person choose a square of the one picture. */
  isSquare?: boolean;
}

/** Whoever cancels gets nothing; only a failure or `check` rejects. */
export interface Pickers {
  fromAlbum(options: AlbumOptions): Promise<Picked[]>;
  fromCamera(): Promise<Picked | null>;
  /** From the album or the camera, behind which the system has ended the app. Given once. */
  left(): Promise<Picked[]>;
  documents(options: Checked & { mimeType?: string; multiple?: boolean }): Promise<Picked[]>;
}
