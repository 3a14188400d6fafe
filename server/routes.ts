/** What answers which address. */

import { setTimeout as wait } from 'node:timers/promises';
import { getConnInfo } from '@hono/node-server/conninfo';
import { Hono, type Context as Request } from 'hono';
import { routePath } from 'hono/route';
import type { EnvironmentSettings } from '../src/platform/system/environment.types';
import type { AccountsSide } from './accounts';
import { servedAt } from './beside/turns';
import { metroRoutes } from './browser/metro';
import { isWelcome } from './browser/origins';
import { webRoutes } from './browser/web';
import type { Api, Context, SaasApi } from './context';
import type { Feature } from './feature';
import type { RunningImServer } from './im';
import { OBJECTS_PATH } from './objects/objects';
import { Refusal, refused, saasRefused } from './replies';
import { testRoutes } from './testing/testRoutes';

interface Sites {
  settings(host: string): EnvironmentSettings;
  webRoot: string | undefined;
  metro: string | undefined;
  hasTestRoutes: boolean;
  /** Requests wait for it. */
  started: Promise<void>;
}

export function createRoutes(
  context: Context,
  accountsSide: AccountsSide,
  im: RunningImServer,
  features: readonly Feature[],
  { settings, webRoot, metro, hasTestRoutes, started }: Sites,
): Hono {
  const app = new Hono();
  // Until they say who they are.
  app.use((request, next) => servedAt(getConnInfo(request).remote.address ?? '', next));
  app.use(async (request, next) => {
    await started;
    // Any page may read an object whose address it knows.
    const isPublic = request.req.path.startsWith(OBJECTS_PATH) && request.req.method !== 'PUT';
    const origin = isPublic ? undefined : request.req.header('Origin');
    const caller = { host: request.req.header('Host'), origin };
    return isWelcome(caller) ? next() : request.text('Forbidden', 403);
  });
  app.use(async (request, next) => {
    const { method, path } = request.req;
    const fault = context.faults.judgeRequest({ method, path });
    if (fault && 'status' in fault) return Response.json(fault.body, fault);
    if (fault) await wait(fault.delay, undefined, { ref: false });
    return next();
  });

  const publicApi = new Hono();
  for (const feature of features) feature.publicApi?.(publicApi);
  app.route('/api', publicApi);

  const api: Api = new Hono();
  accountsSide.addRoutes(api);
  im.routes(api);
  for (const feature of features) feature.api?.(api);
  api.all('*', unknownAddress);
  app.route('/api', api);

  const saasApi: SaasApi = new Hono();
  accountsSide.addSaasRoutes(saasApi);
  for (const feature of features) feature.saasApi?.(saasApi);
  saasApi.all('*', unknownAddress);
  saasApi.onError((error, request) => saasRefused(asRefusal(error, request)));
  app.route('/flowable', saasApi);

  app.get('/settings.json', request => request.json(settings(request.req.header('Host') ?? '')));
  for (const feature of features) feature.pages?.(app);
  if (hasTestRoutes) app.route('/test', testRoutes(context, accountsSide));
  if (webRoot) app.route('/', webRoutes(webRoot, settings));
  if (metro) app.route('/', metroRoutes(metro, settings));
  app.onError((error, request) => refused(asRefusal(error, request)));
  return app;

  function asRefusal(error: Error, request: Request): Refusal {
    if (error instanceof Refusal) return error;
    // The address itself may hold a secret.
    context.log(`${request.req.method} ${routePath(request)} failed: ${error.stack}`);
    return new Refusal('000500', '服务器开小差了，请稍后再试', 500);
  }
}

function unknownAddress(): never {
  throw new Refusal('000404', '接口不存在', 404);
}
