/**
 * Keeps a copy of the app's own files, so that it also opens while the service that serves them is
 * away. As long as the service answers, its files are the ones that are used.
 */
const OWN_FILES = /^\/($|phone\.html|favicon|assets\/|_expo\/)/;

self.addEventListener('install', event => event.waitUntil(fetch('/').then(keepVersion)));
self.addEventListener('activate', event => event.waitUntil(self.clients.claim()));
self.addEventListener('fetch', event => {
  const { origin, pathname } = new URL(event.request.url);
  if (origin === location.origin && OWN_FILES.test(pathname)) event.respondWith(load(event));
});

async function load(event) {
  const { request } = event;
  try {
    const reply = await fetch(request);
    // Anything else is a refusal or a part of a file.
    if (reply.status === 200) event.waitUntil(keep(request, reply.clone()));
    return reply;
  } catch (error) {
    const kept = await caches.match(request);
    if (!kept) throw error;
    return kept;
  }
}

async function keep(request, reply) {
  if (new URL(request.url).pathname === '/') await keepVersion(reply);
  else await (await caches.open('app')).put(request, reply);
}

/** Another first page has other files: the old ones go. */
async function keepVersion(reply) {
  const page = await reply.text();
  const kept = await caches.match('/');
  if (kept && (await kept.text()) === page) return;
  await caches.delete('app');
  // At the first visit they were loaded before this worker could see them.
  const scripts = [...page.matchAll(/<script src="([^"]+)"/g)].map(([, address]) => address);
  await (await caches.open('app')).addAll(['/', '/phone.html', ...scripts]);
}
