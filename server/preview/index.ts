/**
 * Shows uploaded documents as web pages. These have the app's origin, so nothing of a document may
 * ever run: they allow no script but the PDF viewer's.
 */
import { dirname, join } from 'node:path';
import { serveStatic } from '@hono/node-server/serve-static';
import type { Context as Request } from 'hono';
import { html, raw } from 'hono/html';
import { createCrew, TOO_LARGE } from '../beside/crew';
import type { Context } from '../context';
import type { Feature } from '../feature';
import { objectsOf } from '../objects/objects';
import { Refusal } from '../replies';

/** A PDF is drawn by the phone. */
const CONVERTED =
  'docx xlsx txt md log csv tsv json xml yml yaml ini sql html htm css js ts py java go c h cpp sh'.split(
    ' ',
  );

const INERT = "default-src 'none'; style-src 'self'; img-src data:; base-uri 'none'";
const PDF_VIEWER = `${INERT}; script-src 'self' 'wasm-unsafe-eval'; connect-src 'self'; font-src 'self' data:`;

const beside = createCrew<typeof import('./documents')>(require.resolve('./documents'));

export const preview = (context: Context): Feature => ({
  pages(site) {
    site.get('/preview/onlinePreview', async request => {
      const address = Buffer.from(request.req.query('url') ?? '', 'base64').toString();
      // Never from anywhere else: it would fetch whatever anybody names.
      const objects = objectsOf(context);
      const key = objects.keyAt(address);
      const path = URL.parse(address)?.pathname;
      if (!key || !path) return page(request, notice('文件不存在或已过期'), { status: 404 });

      const extension = path.slice(path.lastIndexOf('.') + 1).toLowerCase();
      if (extension === 'pdf') return page(request, pdfViewer(path), { policy: PDF_VIEWER });
      if (!CONVERTED.includes(extension))
        return page(request, notice('暂不支持预览此类文件', path));
      const rendered = objects.derived(key, 'page', file => beside('render', file, extension));
      const content = await rendered.then(
        markup => (markup === undefined ? notice(TOO_LARGE, path) : raw(markup)),
        error => notice(error instanceof Refusal ? error.message : BROKEN, path),
      );
      return page(request, content);
    });

    site.get('/preview/assets/*', serveStatic({ root: join(__dirname, '..') }));
    site.get(
      '/preview/pdfjs/*',
      serveStatic({
        root: dirname(require.resolve('pdfjs-dist/package.json')),
        rewriteRequestPath: path => path.replace('/preview/pdfjs', ''),
      }),
    );
  },
});

const BROKEN = '文件已损坏或已加密，无法预览';

type Markup = ReturnType<typeof html>;

const notice = (text: string, download?: string) =>
  html`<div class="notice"><p>${text}</p>${download && html`<a href="${download}">下载文件</a>`}</div>`;

const pdfViewer = (path: string) => html`
  <div id="pages" data-file="${path}"></div>
  <div id="failure" hidden>${notice(BROKEN, path)}</div>
  <script type="module" src="/preview/assets/pdfViewer.mjs"></script>`;

const page = (
  request: Request,
  content: Markup,
  { status = 200, policy = INERT }: { status?: 200 | 404; policy?: string } = {},
) =>
  request.html(
    html`<!doctype html>
<html lang="zh-CN">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>文件预览</title>
    <link rel="stylesheet" href="/preview/assets/style.css" />
  </head>
  <body>${content}</body>
</html>`,
    status,
    { 'Content-Security-Policy': policy },
  );
