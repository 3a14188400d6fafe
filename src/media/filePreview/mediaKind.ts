/** Pictures and videos show in the app's own viewer; every other file is the preview server's. */
type Text = string | null | undefined;

export function getMediaKind(mimeType: Text, fileName: Text): 'image' | 'video' | null {
  if (mimeType?.startsWith('image/')) return 'image';
  if (mimeType?.startsWith('video/')) return 'video';
  if (/\.(jpe?g|png|gif|bmp|webp|svg)$/i.test(fileName ?? '')) return 'image';
  return /\.(mp4|mov|avi|mkv|flv|webm)$/i.test(fileName ?? '') ? 'video' : null;
}

export const isImageOrVideo = (mimeType: Text, fileName: Text) =>
  getMediaKind(mimeType, fileName) !== null;

export const getPreviewStrategy = (mimeType: Text, fileName: Text) =>
  isImageOrVideo(mimeType, fileName) ? 'image-video' : 'kkfileview';
