/** Which address of a message gets a preview, and what the server says of its page. */
import { queryOptions } from '@tanstack/react-query';
import { http } from '../../../auth/http/http';
import { logWarn } from '../../../core/log';
import { parseRenderSegments } from '../../../core/messages/content';
import { asTexts } from '../../../core/read';
import { extractFirstUrl } from '../../../core/webAddress';

export function previewAddressOf(content: string): string | null {
  const words = parseRenderSegments(content).map(part => (part.type === 'text' ? part.text : ' '));
  return extractFirstUrl(words.join(''));
}

/** Each address is asked for once, whatever came of it. */
export const linkPreviewQuery = (url: string) =>
  queryOptions({
    queryKey: ['linkPreview', url],
    queryFn: () => getLinkPreview(url),
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: Number.POSITIVE_INFINITY,
  });

async function getLinkPreview(url: string) {
  try {
    const reply = await http.get('/link/preview', { params: { url } });
    return asTexts(reply, 'title', 'description', 'image', 'logo');
  } catch (error) {
    logWarn('[link preview] failed', error);
    return null;
  }
}
