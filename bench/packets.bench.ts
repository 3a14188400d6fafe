/** Packets over TCP, there and back: from Node directly, and from a page through the relay. */
import { createServer as createHttpServer } from 'node:http';
import { createServer } from 'node:net';
import { chromium, type Page } from '@playwright/test';
import { build } from 'esbuild';
import { WebSocketServer } from 'ws';
import { findChromium } from '../scripts/browsers';
import { relay } from '../server/browser/relay';
import { echoPackets } from './echoPackets';
import { inTurn, type Measure } from './measure';
import { connectTcp, listen } from './nodeTcp';

export async function run(): Promise<Measure[]> {
  // Sends back whatever it gets, without holding small packets back. Both ways end here, so they
  // differ in the path and the runtime, not in the answer.
  const echo = createServer(socket => socket.setNoDelay(true).pipe(socket));
  const port = await listen(echo);
  // One page for all rounds: a new one would run its code for the first time, and Node would not.
  const figures = await withRelayedPage(port, page =>
    inTurn(5, {
      // The page and Node run the same `echoPackets`, each with its own `connectTcp`.
      value: () => page.evaluate<number>('echoOnce()'),
      limit: () => echoPackets(connectTcp, port),
    }),
  );
  echo.close();
  return [{ what: 'packets through the relay', ...figures, unit: 'per second', atLeast: 0.4 }];
}

async function withRelayedPage<Result>(
  port: number,
  use: (page: Page) => Promise<Result>,
): Promise<Result> {
  const server = createHttpServer((_, response) => response.end('<!doctype html>'));
  // Shares the port of the HTTP server that delivers the page. Compression is off, so the packets
  // are not deflated on the way.
  const sockets = new WebSocketServer({ server, perMessageDeflate: false });
  // The target port is fixed here and not read from the page's request, so every socket leads to
  // the echo server.
  sockets.on('connection', socket =>
    relay(socket, new URLSearchParams({ port: String(port) }), {
      host: '127.0.0.1',
      ports: [port],
    }),
  );
  const browser = await chromium.launch({ executablePath: await findChromium() });
  try {
    const page = await browser.newPage();
    await page.goto(`http://127.0.0.1:${await listen(server)}`);
    // Added after the navigation, which would otherwise discard the script along with the old
    // document.
    await page.addScriptTag({ content: await pageScript(port) });
    return await use(page);
  } finally {
    // Closing the browser first ends its connections, for which `server.close()` would otherwise
    // wait.
    await browser.close();
    server.close();
  }
}

async function pageScript(port: number): Promise<string> {
  // Bundled in memory, with the working directory as the base for the relative imports. Assigning
  // to `globalThis` makes the function reachable for `evaluate`, since a bundle keeps its own
  // names to itself.
  const { outputFiles } = await build({
    stdin: {
      resolveDir: process.cwd(),
      contents: `
        import { connectTcp } from './src/platform/network/tcp.web';
        import { echoPackets } from './bench/echoPackets';
        globalThis.echoOnce = () => echoPackets(connectTcp, ${port});`,
    },
    bundle: true,
    write: false,
  });
  return outputFiles[0]?.text ?? '';
}
