/** The web pages that the workbench leads to, agreements and help. */

import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { serveStatic } from '@hono/node-server/serve-static';
import type { Hono } from 'hono';
import { html, raw } from 'hono/html';
import { asTexts } from '../../src/core/read';
import type { Context } from '../context';
import type { Feature } from '../feature';
import { toPng } from '../pictures';
import { formOf } from '../replies';
import { addArticleRoutes } from './articles';
import { addHomeRoutes } from './home';
import { PAGES } from './titles';

export const pages = (context: Context): Feature => ({
  publicApi: addArticleRoutes,
  api: addHomeRoutes,
  pages: site => addPages(site, context),
});

function addPages(routes: Hono, { database, now }: Context): void {
  database.exec(`
    CREATE TABLE IF NOT EXISTS feedback (
      at INTEGER NOT NULL,
      kind TEXT NOT NULL,
      text TEXT NOT NULL,
      contact TEXT NOT NULL
    )`);

  for (const [name, title] of Object.entries(PAGES)) {
    routes.get(`/pages/${name}`, async request =>
      request.html(page(title, await textOf(`content/${name}.html`))),
    );
  }

  routes.post('/pages/feedback', async request => {
    const form = await formOf(request, { bytes: 16 * 1024 });
    const { kind, text, contact } = asTexts(form, 'kind', 'text', 'contact');
    if (!text.trim()) return request.redirect('feedback', 303);
    database.prepare('INSERT INTO feedback VALUES (?, ?, ?, ?)').run(now(), kind, text, contact);
    return request.redirect('feedback-received', 303);
  });

  routes.get('/privacy.html', async request => {
    const text = await textOf('articles/privacy-policy.html');
    return request.html(
      page('隐私政策', `<h1>隐私政策</h1><article class="card article">${text}</article>`),
    );
  });

  routes.get('/pages/pictures/:file{[a-z-]+\\.png}', async request => {
    const drawing = request.req.param('file').replace('.png', '.svg');
    const svg = await textOf(`assets/${drawing}`).catch(() => null);
    if (!svg) return request.notFound();
    // Icons are drawn in points, banners in pixels.
    const png = await toPng(svg, { scale: drawing.startsWith('banner-') ? 1 : 3 });
    return request.body(png, 200, {
      'Content-Type': 'image/png',
      'Cache-Control': 'max-age=86400',
    });
  });

  routes.get('/pages/assets/*', serveStatic({ root: join(__dirname, '..') }));
}

const textOf = (file: string) => readFile(join(__dirname, file), 'utf8');

export const page = (title: string, content: string) => html`<!doctype html>
<html lang="zh-CN">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>${title}</title>
    <link rel="stylesheet" href="/pages/assets/style.css" />
    <script src="/pages/assets/page.js" defer></script>
  </head>
  <body>
    <main>${raw(content)}</main>
  </body>
</html>`;
