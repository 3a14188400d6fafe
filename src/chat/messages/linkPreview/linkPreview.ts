/** Which address of a message gets a preview, and what the server says of its page. */
import { queryOptions } from '@tanstack/react-query';
import { http } from '../../../auth/http/http';
import { logWarn } from '../../../core/log';
import { parseRenderSegments } from '../../../core/messages/content';
import type { MessageKind } from '../../../core/messages/kinds';
import { asTexts } from '../../../core/read';
import { extractFirstUrl } from '../../../core/webAddress';

export function previewAddressOf(kind: MessageKind, content: string): string | null {
  const words = parseRenderSegments(content).map(part => (part.type === 'text' ? part.text : ' '));
  const address = extractFirstUrl(words.join(''));
  return address && kind === 'markdown' ? beforeUnmatchedParenthesis(address) : address;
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

/** The one that closes "[text](address)"; the address may have pairs of its own. */
function beforeUnmatchedParenthesis(address: string): string {
  let depth = 0;
  for (const { 0: mark, index } of address.matchAll(/[()]/g)) {
    depth += mark === '(' ? 1 : -1;
    if (depth < 0) return address.slice(0, index);
  }
  return address;
}
