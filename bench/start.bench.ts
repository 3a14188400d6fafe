/** What a new visitor waits for: everything up to the screen for signing in. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import type { Page } from '@playwright/test';
import { startService } from '../server/service';
import { type Measure, median } from './measure';
import { exportedApp, withBrowser } from './page';

const ROUNDS = 9;

export async function run(): Promise<Measure[]> {
  const webRoot = exportedApp();
  const service = await startService({ webRoot });
  const loads = await withBrowser(page => openRepeatedly(page, service.httpUrl));
  await service.stop();

  const sizeOf = (script: string) => gzipSync(readFileSync(join(webRoot, script))).length;
  const sizes = loads.map(({ scripts }) => scripts.reduce((sum, one) => sum + sizeOf(one), 0));
  return [
    {
      what: 'gzipped script before sign-in',
      value: median(sizes) / 1000,
      limit: 260,
      unit: 'KB',
      atMost: 1,
    },
    {
      what: 'from the address to the sign-in screen, against the first frame',
      value: median(loads.map(({ signIn }) => signIn)),
      limit: median(loads.map(({ firstFrame }) => firstFrame)),
      unit: 'ms',
    },
  ];
}

async function openRepeatedly(page: Page, address: string): Promise<Load[]> {
  await page.addInitScript(() => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector('[role="tab"]')) return;
      performance.mark('sign-in');
      observer.disconnect();
    }).observe(document, { childList: true, subtree: true });
  });
  await page.goto(address);
  await page.getByRole('button', { name: '同意并继续' }).click();

  const developerTools = await page.context().newCDPSession(page);
  const loads: Load[] = [];
  while (loads.length < ROUNDS) {
    await developerTools.send('Network.clearBrowserCache');
    await page.goto(address);
    await page.getByRole('tab', { name: '密码登录' }).waitFor();
    loads.push(await readLoad(page));
  }
  return loads;
}

interface Load {
  /** Milliseconds since the address was opened. */
  firstFrame: number;
  signIn: number;
  /** Asked for until then. */
  scripts: string[];
}

async function readLoad(page: Page): Promise<Load> {
  const entries = await page.evaluate(() =>
    performance.getEntries().map(({ name, startTime }) => ({ name, startTime })),
  );
  const timeOf = (wanted: string) => entries.find(({ name }) => name === wanted)?.startTime ?? 0;
  const signIn = timeOf('sign-in');
  return {
    firstFrame: timeOf('first-contentful-paint'),
    signIn,
    scripts: entries
      .filter(({ name, startTime }) => name.endsWith('.js') && startTime < signIn)
      .map(({ name }) => new URL(name).pathname),
  };
}
