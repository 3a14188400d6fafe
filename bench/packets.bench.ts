/** Packets over TCP, there and back: from Node directly, and from a page through the relay. */
import { createServer as createHttpServer } from 'node:http';
import { createServer } from 'node:net';
import { chromium } from '@playwright/test';
import { build } from 'esbuild';
import { WebSocketServer } from 'ws';
import { findChromium } from '../scripts/chromium';
import { relay } from '../server/browser/relay';
import { echoPackets } from './echoPackets';
import { inTurn, type Measure } from './measure';
import { connectTcp, listen } from './nodeTcp';

export async function run(): Promise<Measure[]> {
  const echo = createServer(socket => socket.setNoDelay(true).pipe(socket));
  const port = await listen(echo);
  const figures = await inTurn(5, {
    value: () => echoFromPage(port),
    limit: () => echoPackets(connectTcp, port),
  });
  echo.close();
  return [{ what: 'packets through the relay', ...figures, unit: 'per second', atLeast: 0.4 }];
}

async function echoFromPage(port: number): Promise<number> {
  const server = createHttpServer((_, response) => response.end('<!doctype html>'));
  const sockets = new WebSocketServer({ server, perMessageDeflate: false });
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
    await page.addScriptTag({ content: await pageScript(port) });
    return await page.evaluate(() => (globalThis as unknown as { result: Promise<number> }).result);
  } finally {
    await browser.close();
    server.close();
  }
}

async function pageScript(port: number): Promise<string> {
  const { outputFiles } = await build({
    stdin: {
      resolveDir: process.cwd(),
      contents: `
        import { connectTcp } from './src/platform/network/tcp.web';
        import { echoPackets } from './bench/echoPackets';
        globalThis.result = echoPackets(connectTcp, ${port});`,
    },
    bundle: true,
    write: false,
  });
  return outputFiles[0]?.text ?? '';
}
