/** Serves the exported web app, with the settings written into its first page. */
import { readdir, readFile } from 'node:fs/promises';
import { extname, join, relative, sep } from 'node:path';
import { serveStatic } from '@hono/node-server/serve-static';
import { type Context, Hono } from 'hono';
import type { EnvironmentSettings } from '../../src/platform/system/environment.types';

/** The app needs them before its first request. */
export function withSettings(page: string, settings: EnvironmentSettings): string {
  // "<" would end the script early.
  const values = JSON.stringify(settings).replaceAll('<', '\\u003c');
  const script = `<script>globalThis.__SETTINGS__=${values}</script>`;
  return page.replace('</head>', head => script + head);
}

export function webRoutes(root: string, settings: (host: string) => EnvironmentSettings): Hono {
  const routes = new Hono();

  const firstPage = async (request: Context) => {
    const page = await readFile(join(root, 'index.html'), 'utf8');
    return request.html(withSettings(page, settings(request.req.header('Host') ?? '')), 200, {
      'Cache-Control': 'no-cache',
    });
  };

  routes.get('/', firstPage);
  routes.get('/index.html', firstPage);
  routes.get('/files.json', async request => request.json(await bundledFiles(root)));
  routes.use(
    serveStatic({
      root,
      onFound: (path, request) => {
        const isHashed = /[.-][0-9a-f]{32}\./.test(path);
        request.header('Cache-Control', isHashed ? 'max-age=31536000, immutable' : 'no-cache');
      },
    }),
  );
  // Addresses within the app begin there; a file that is gone must not look like a page.
  routes.get('*', request =>
    extname(request.req.path) === '' ? firstPage(request) : request.notFound(),
  );
  return routes;
}

/** The address of every script and asset, for the copy that the app keeps of itself. */
async function bundledFiles(root: string): Promise<string[]> {
  const entries = await readdir(root, { recursive: true, withFileTypes: true });
  return entries
    .filter(entry => entry.isFile())
    .map(
      ({ parentPath, name }) => `/${relative(root, join(parentPath, name)).replaceAll(sep, '/')}`,
    )
    .filter(address => /^\/(assets|_expo)\//.test(address));
}
