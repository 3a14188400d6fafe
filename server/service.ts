/** Every server that the app talks to, in one process: start it, use it, stop it. */

import type { EnvironmentSettings } from '../src/platform/system/environment.types';
import { createAccountsSide } from './accounts';
import { relaySockets } from './browser/relayListeners';
import { settingsFor } from './browser/settings';
import type { Context } from './context';
import { createFeatures } from './features';
import { createHttpServer, type Sockets } from './http';
import { createImServer, type ImSettings } from './im';
import { removeOldBodies } from './largeBodies';
import { addressesInNetwork, EVERY_ADDRESS } from './network';
import { removeParts } from './objects/receive';
import { createPushService } from './push';
import { createChanges } from './records/changes';
import { openDatabase } from './records/database';
import { createDirectories } from './records/directories';
import { idSource } from './records/ids';
import { createRoutes } from './routes';
import { type SeedExtent, seed } from './seed';
import { createFaults, type Faults } from './testing/faults';

export interface ServiceOptions {
  /** Keeps the state across restarts; in memory by default. */
  databaseFile?: string;
  /** One address for each phone: a browser keeps the data of two ports apart. 0 is any free port. */
  httpPorts?: readonly number[];
  imPort?: number;
  host?: string;
  /** The exported web app. Without it only the interfaces answer. */
  webRoot?: string;
  /** In place of what the service says of itself. */
  settings?: Partial<EnvironmentSettings>;
  /** The address of a Metro that serves the app instead, while it is developed. */
  metro?: string;
  /** What an empty database begins with. */
  seed?: SeedExtent;
  im?: Partial<ImSettings>;
  clock?: () => number;
  log?: (line: string) => void;
}

export interface Service {
  httpUrl: string;
  httpUrls: readonly string[];
  imPort: number;
  /** As a phone gets them that is served from `httpUrl`. */
  settings: EnvironmentSettings;
  context: Context;
  faults: Faults;
  /** All that it answers. A WebSocket has the method "WS". */
  routes: readonly { method: string; path: string }[];
  /** What the person reads on the phone, or in the picture: by default in the newest one. */
  lastSmsCode(phone: string): string | undefined;
  captchaAnswer(captchaId?: string): string | undefined;
  stop(): Promise<void>;
}

export async function startService(options: ServiceOptions = {}): Promise<Service> {
  const { host = '127.0.0.1', httpPorts = [0], metro, clock = Date.now } = options;
  const database = openDatabase(options.databaseFile);

  const faults = createFaults();
  const directories = createDirectories(options.databaseFile);
  // The parts know each other only through the context, and only once all of them stand.
  const context: Context = {
    database,
    now: clock,
    nextId: idSource(database, clock),
    directory: directories.named,
    address: '',
    changes: createChanges(database),
    faults,
    log: options.log ?? (() => {}),
    get accounts() {
      return accountsSide.accounts;
    },
    get im() {
      return im;
    },
    get push() {
      return push;
    },
  };
  const push = createPushService(context);
  const accountsSide = createAccountsSide(context, push);
  const im = createImServer(context, options.im);
  const features = createFeatures(context);
  const started = Promise.withResolvers<void>();

  let imPort = 0;
  const httpUrls: string[] = [];
  const settings = (address: string) =>
    settingsFor(address, imPort, {
      // A link that was made for one phone is opened on the other, whose port is another.
      otherOwnPages: [context.address, ...httpUrls.map(url => onHostOf(address, url))],
      ...options.settings,
    });
  const app = createRoutes(context, accountsSide, im, features, {
    settings,
    started: started.promise,
    metro,
    webRoot: options.webRoot,
    hasTestRoutes: isLoopback(host),
  });
  const sockets: Sockets = {
    '/push': push.accept,
    ...relaySockets(context.accounts, () => ({ host, ports: [imPort] })),
  };
  for (const feature of features) Object.assign(sockets, feature.sockets);
  const http = createHttpServer(app, sockets, metro, context.log);
  const routes = [
    // What takes every method and every path below is a check on the way, or the last resort.
    ...app.routes.filter(({ method, path }) => method !== 'ALL' || !path.endsWith('*')),
    ...Object.keys(sockets).map(path => ({ method: 'WS', path })),
  ];

  let stopping: Promise<void> | undefined;
  const stop = () => (stopping ??= close());
  async function close(): Promise<void> {
    await http.close();
    await im.close();
    for (const feature of features) await feature.stop?.();
    database.close();
    directories.close();
  }

  try {
    for (const port of httpPorts) httpUrls.push(await http.listen(port, host));
    const [httpUrl = ''] = httpUrls;
    // The seed's files have addresses, so the port comes first.
    const [reachable = '127.0.0.1'] = addressesInNetwork(host);
    context.address = httpUrl.replace(EVERY_ADDRESS, reachable);
    await seed(context, accountsSide, features, options.seed ?? 'people');
    removeParts(context);
    await removeOldBodies();
    imPort = await im.listen(options.imPort ?? 0, host, features);
    started.resolve();
    const { verification } = accountsSide;
    return {
      httpUrl,
      httpUrls,
      imPort,
      settings: settings(new URL(httpUrl).host),
      context,
      faults,
      routes,
      lastSmsCode: verification.lastCode,
      captchaAnswer: verification.captchaAnswer,
      stop,
    };
  } catch (error) {
    await stop();
    throw error;
  }
}

const onHostOf = (address: string, url: string) =>
  `http://${new URL(`http://${address}`).hostname}:${new URL(url).port}`;

const isLoopback = (host: string) => host === 'localhost' || host === '::1' || /^127\./.test(host);
