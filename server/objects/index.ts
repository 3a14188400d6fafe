/** The object storage: who is signed in may put a file, who knows its address may read it. */
import type { HttpBindings } from '@hono/node-server';
import { Hono } from 'hono';
import { cors } from 'hono/cors';
import type { Context } from '../context';
import type { Feature } from '../feature';
import { success } from '../replies';
import { createCredentials } from './credentials';
import { OBJECTS_PATH } from './objects';
import { receiveObject } from './receive';
import { serveObject } from './serve';

export function objects(context: Context): Feature {
  const credentials = createCredentials(context);
  const store = new Hono<{ Bindings: HttpBindings }>();
  // Each phone is an origin of its own, and reads what the others sent.
  store.use(cors({ allowMethods: ['GET'], exposeHeaders: ['Content-Range', 'Accept-Ranges'] }));
  store.use(async (request, next) => {
    await next();
    request.header('Content-Security-Policy', 'sandbox');
    request.header('X-Content-Type-Options', 'nosniff');
    request.header('Cross-Origin-Resource-Policy', 'cross-origin');
  });
  store.put('/:key{.+}', ({ req, env }) =>
    receiveObject(context, credentials, req.param('key'), env.incoming),
  );
  store.get('/:key{.+}', ({ req }) =>
    serveObject(context, req.param('key'), {
      range: req.header('Range'),
      process: req.query('x-oss-process'),
    }),
  );

  return {
    api(api) {
      api.get('/common/getStsToken', request => {
        const urlPrefix = new URL(OBJECTS_PATH, request.req.url).href;
        return success({ ...credentials.issue(request.var.session), urlPrefix });
      });
    },
    pages: site => void site.route(OBJECTS_PATH, store),
  };
}
