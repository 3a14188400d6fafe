/** The app and the local service agree on the addresses. */
import { globSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { type Service, startService } from '../../server/service';
import { routeFinder } from '../../test/routes';
import { flowableHttp } from '../auth/http/flowableHttp';
import { http } from '../auth/http/http';
import { isFields } from '../core/read';

jest.setTimeout(120_000);

const SOURCES = globSync(join(__dirname, '../**/*.{ts,tsx}'))
  .filter(file => !file.includes('.test.'))
  .map(file => ({ file, text: readFileSync(file, 'utf8') }));
const METHODS = ['get', 'post', 'put', 'patch', 'delete'] as const;

/** Passes for an id, a list or a form, as the function likes. */
const ANYTHING = Object.assign([], { toString: () => '1', permissions: [] });

let service: Service;
beforeAll(async () => {
  service = await startService();
});
afterAll(() => service.stop());

/** Every function of every API module is called; what it would send is noted instead. */
async function requestsOfApis() {
  const requests: { request: string; isUsed(): boolean }[] = [];
  let isUsed = () => true;
  for (const [client, base] of [
    [http, '/api'],
    [flowableHttp, '/flowable'],
  ] as const) {
    for (const method of METHODS) {
      jest.spyOn(client, method).mockImplementation(async (...[url]) => {
        requests.push({ request: `${method} ${base}${url}`, isUsed });
        throw new Error('Noted');
      });
    }
  }
  for (const { file } of SOURCES.filter(({ file }) => file.endsWith('Api.ts'))) {
    const offered = Object.entries<unknown>(require(file)).flatMap(([name, value]) =>
      isFields(value) ? Object.entries(value) : [[name, value] as const],
    );
    for (const [name, call] of offered) {
      if (typeof call !== 'function') continue;
      isUsed = () => SOURCES.some(({ text }) => uses(text, basename(file, '.ts'), name));
      await Promise.try(() => call(ANYTHING, ANYTHING, ANYTHING)).catch(() => {});
    }
  }
  return requests;
}

/** Whoever is handed an API object, and doesn't import it, calls it `api`. */
const uses = (text: string, module: string, name: string) =>
  new RegExp(text.includes(`/${module}'`) ? `\\b${name}\\b` : `\\bapi\\s*\\.${name}\\b`).test(text);

/** Wherever an address is written out. */
const writtenRequests = () =>
  SOURCES.flatMap(({ text }) => [
    ...text.matchAll(/\b(flowableHttp|http)\s*\.(\w+)(?:<.*?>)?\(\s*(?:'|path`)([^'`]+)/g),
  ]).map(([, client, method, url = '']) => {
    const base = client === 'http' ? '/api' : '/flowable';
    return `${method} ${base}${url.replace(/\$\{.*?\}/g, '1')}`;
  });

test('the service has a route for every request that the app makes', async () => {
  const routeOf = routeFinder(service);
  const offered = await requestsOfApis();
  const made = new Set([...offered.map(({ request }) => request), ...writtenRequests()]);
  const unanswered = [];
  for (const request of made) {
    const [method = '', address = ''] = request.split(' ');
    if (await routeOf(method.toUpperCase(), address)) continue;
    // An API may offer more than any screen asks for.
    const offers = offered.filter(offer => offer.request === request);
    if (offers.length === 0 || offers.some(offer => offer.isUsed())) unanswered.push(request);
  }
  expect(unanswered).toEqual([]);
  expect(made.size).toBeGreaterThan(250);
});
