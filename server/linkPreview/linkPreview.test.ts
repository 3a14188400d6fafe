/*
 * Runs the preview against real local servers, since what matters is which connections are made.
 * Some tests go through the whole service, others call fetchPage with their own mayReach, because
 * isPublicAddress would refuse the loopback address on which the test sites listen.
 */
import { once } from 'node:events';
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { openOffice } from '../testing/office';
import { describePage } from './describePage';
import { fetchPage, isPublicAddress } from './fetchPage';

/**
 * Port 0 lets the system choose a free one, which is known only after 'listening'.
 */
async function withSite(answer: RequestListener, use: (url: URL) => Promise<void>) {
  const site = createServer(answer).listen(0, '127.0.0.1');
  await once(site, 'listening');
  try {
    await use(new URL(`http://127.0.0.1:${(site.address() as AddressInfo).port}/`));
  } finally {
    // Closing alone would wait for replies that a test leaves open on purpose.
    site.close().closeAllConnections();
  }
}

test('only addresses of the internet are public', () => {
  const addresses = ['8.8.8.8', '2606:4700::1', '127.0.0.1', '10.1.2.3', '169.254.169.254'];
  const disguised = ['0.0.0.0', '::1', '::ffff:10.0.0.1', 'fd00::1', '2002:7f00:1::'];
  expect([...addresses, ...disguised].filter(isPublicAddress)).toEqual(['8.8.8.8', '2606:4700::1']);
});

test('the service describes its own pages, and calls nothing else on its machine', async () => {
  const { service, ids, request } = await openOffice();
  const preview = (url: string) => request(ids[0], `/link/preview?url=${encodeURIComponent(url)}`);
  const called = jest.fn();
  await withSite(called, async ({ port }) => {
    for (const host of ['127.0.0.1', 'localhost', '2130706433']) {
      expect(await preview(`http://${host}:${port}/`)).toMatchObject({ code: '000404' });
    }
  });
  // The code above is not proof enough: a site that was called but never answered would give the
  // same one.
  expect(called).not.toHaveBeenCalled();
  expect(await preview(`${service.httpUrl}/pages/guide`)).toMatchObject({
    value: { title: '使用指南' },
  });
  await service.stop();
});

test('a redirect is checked like the address itself', async () => {
  const mayReach = (address: string) => address === '127.0.0.1';
  await withSite(
    (_, reply) => reply.writeHead(302, { Location: 'http://127.0.0.2/' }).end(),
    url => expect(fetchPage(url, { mayReach, redirects: 3 })).rejects.toThrow('No public address'),
  );
});

test('a page without an end is left after its start, or when the time is up', async () => {
  const limits = { mayReach: () => true, redirects: 0 };
  await withSite(
    ({ url }, reply) => {
      // Neither reply is ended. The long one sends 2 MiB and is left soon after 256 KiB; the other
      // sends one byte and then waits for the signal.
      reply.writeHead(200, { 'Content-Type': 'text/html' });
      reply.write('x'.repeat(url === '/long' ? 2 ** 21 : 1));
    },
    async url => {
      expect((await fetchPage(new URL('long', url), limits)).html.length).toBeLessThan(2 ** 20);
      await expect(fetchPage(url, limits, AbortSignal.timeout(50))).rejects.toThrow();
    },
  );
});

test('a page is read in the encoding that it names, and only as deep as is cheap', async () => {
  // The four escapes are the GBK bytes of 你好; latin1 writes each as one byte. The header names no
  // charset, so it must come from the meta tag.
  const head = '<meta charset="gbk"><title>\xc4\xe3\xba\xc3</title>';
  // The tags take 240,000 bytes, which still fits into what fetchPage reads. So it is describePage
  // that cuts the page at its depth, and "end" is lost.
  const page = Buffer.from(`${head}<p>start${'<b>'.repeat(80_000)}end`, 'latin1');
  await withSite(
    (_, reply) => reply.writeHead(200, { 'Content-Type': 'text/html' }).end(page),
    async url => {
      const { html } = await fetchPage(url, { mayReach: () => true, redirects: 0 });
      expect(describePage(html, url)).toMatchObject({ title: '你好', description: 'start' });
    },
  );
});
