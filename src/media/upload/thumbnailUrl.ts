import { LARGEST_TO_SHRINK } from './limits';

/** The storage makes the small picture when it is asked for. Null for what has none. */
export function buildChatThumbnailUrl(
  url: string,
  type: string,
  name: string,
  size = 0,
): string | null {
  if (/^image\//i.test(type) || /\.(jpe?g|png|gif|webp|bmp)$/i.test(name)) {
    if (size > LARGEST_TO_SHRINK) return null;
    return `${url}?x-oss-process=image/resize,m_lfit,w_480,h_480/quality,q_75/format,jpg`;
  }
  if (/^video\//i.test(type) || /\.(mp4|mov|m4v|avi|mkv|webm|3gp)$/i.test(name)) {
    return `${url}?x-oss-process=video/snapshot,t_1000,f_jpg,w_480,m_fast`;
  }
  return null;
}
