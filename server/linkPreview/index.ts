/** What a linked page says of itself: its title, a sentence and a picture. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { Refusal, success } from '../replies';
import { describePage } from './describePage';
import { fetchPage, isPublicAddress } from './fetchPage';

export const linkPreview = (context: Context): Feature => ({
  api(api) {
    api.get('/link/preview', async request => {
      const url = URL.parse(request.req.query('url') ?? '');
      if (!url) throw new Refusal('000400', '链接无效');
      const isOwn =
        url.hostname === new URL(request.req.url).hostname && url.pathname.startsWith('/pages/');
      // Without its query, which may hold a code that can be used only once.
      const page = isOwn
        ? fetchPage(new URL(url.pathname, context.address), {
            mayReach: () => true,
            redirects: 0,
          })
        : fetchPage(url, { mayReach: isPublicAddress, redirects: 3 });
      // One answer for every failure: it must not tell what listens where.
      return page.then(
        found => success(describePage(found.html, isOwn ? url : found.url)),
        () => {
          throw new Refusal('000404', '无法获取链接预览');
        },
      );
    });
  },
});
