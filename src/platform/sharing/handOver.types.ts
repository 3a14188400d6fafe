/** Gives a file of the app's to the person. Each call rejects when the system can't do it. */
export interface HandOver {
  /** To an app that shows it; a browser downloads it. */
  open(path: string, file: { mimeType?: string; name?: string }): Promise<void>;
  /** To the system's share sheet, which shows the message; a browser downloads it. */
  share(path: string, file: { mimeType: string; message: string; name?: string }): Promise<void>;
  /** Into the photo library; a browser downloads it. */
  saveToLibrary(path: string, file: { name: string }): Promise<void>;
}
