/**
 * Opens the app from its own copy while the service that serves it is away or silent. This worker
 * keeps what is used; src/platform/system/offlineCopy.web.ts adds the rest and removes the old.
 */
const COPY = 'app';

/** Their names change with their content, so the copy is as good as the service's. */
const UNCHANGING = /^\/(assets|_expo)\//;
/** Of these the service's are used, as long as it answers. */
const CHANGING = /^\/($|phone\.html|favicon|pcm-worklet\.js|emoji\/)/;
/** Milliseconds. A later answer is kept for the next time. */
const PATIENCE = 1500;

self.addEventListener('install', event => {
  self.skipWaiting();
  event.waitUntil(fetch('/').then(keepFirstPage));
});
self.addEventListener('activate', event => event.waitUntil(self.clients.claim()));
self.addEventListener('fetch', event => {
  const { origin, pathname } = new URL(event.request.url);
  if (origin !== location.origin || event.request.cache === 'no-store') return;
  if (UNCHANGING.test(pathname)) event.respondWith(copyFirst(event));
  else if (CHANGING.test(pathname)) event.respondWith(serviceFirst(event));
});

async function copyFirst(event) {
  return (await kept(event.request)) ?? fetchAndKeep(event);
}

async function serviceFirst(event) {
  const fresh = fetchAndKeep(event);
  const answer = fresh.catch(() => undefined);
  event.waitUntil(answer);
  const reply = await Promise.race([answer, new Promise(resolve => setTimeout(resolve, PATIENCE))]);
  if (reply && reply.status < 500) return reply;
  return (await kept(event.request)) ?? fresh;
}

const kept = request => caches.match(request, { ignoreSearch: true, ignoreVary: true });

async function fetchAndKeep(event) {
  const reply = await fetch(event.request);
  // Anything else is a refusal or a part of a file.
  if (reply.status === 200) event.waitUntil(keep(event.request, reply.clone()));
  return reply;
}

async function keep(request, reply) {
  if (new URL(request.url).pathname === '/') await keepFirstPage(reply);
  else await (await caches.open(COPY)).put(request, reply);
}

/** Only after what it names: at the first visit that was loaded before this worker could see it. */
async function keepFirstPage(reply) {
  if (!reply.ok) return;
  const page = await reply.clone().text();
  if (page === (await (await kept('/'))?.text())) return;
  const named = [...page.matchAll(/(?:src|href)="(\/_expo\/[^"]+)"/g)].map(([, file]) => file);
  const copy = await caches.open(COPY);
  await copy.addAll([...new Set(named), '/phone.html', '/pcm-worklet.js']);
  await copy.put('/', reply);
}
