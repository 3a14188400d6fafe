/** The app's own code in a page, without the app: as Metro would bundle it, with its database. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium, type Page } from '@playwright/test';
import { type BuildOptions, build } from 'esbuild';
import { findChromium } from '../scripts/chromium';

/**
 * With a profile on disk, as people have it: a private window passes every access to a file on to
 * another process, which makes the database twenty times slower.
 */
export async function withBrowser<Result>(
  use: (browser: BrowserContext) => Promise<Result>,
): Promise<Result> {
  const profile = mkdtempSync(join(tmpdir(), 'profile-'));
  const browser = await chromium.launchPersistentContext(profile, {
    executablePath: await findChromium(),
    viewport: { width: 390, height: 844 },
  });
  try {
    return await use(browser);
  } finally {
    await browser.close();
    rmSync(profile, { recursive: true, force: true });
  }
}

/** Evaluates a module on an address of that origin, and resolves with what its `result` does. */
export async function runModule<Result>(
  page: Page,
  origin: string,
  contents: string,
): Promise<Result> {
  const script = (body: string) => ({ contentType: 'text/javascript', body });
  await page.route(`${origin}/bench/`, route =>
    route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
  );
  const worker = await bundle({ entryPoints: ['node_modules/expo-sqlite/web/worker.ts'] });
  await page.route(`${origin}/bench/worker`, route => route.fulfill(script(worker)));
  await page.goto(`${origin}/bench/`);
  await page.addScriptTag({
    content: await bundle({ stdin: { contents, resolveDir: process.cwd() }, globalName: 'bench' }),
  });
  return page.evaluate(() => (globalThis as unknown as { bench: { result: Result } }).bench.result);
}

async function bundle(options: BuildOptions): Promise<string> {
  const { outputFiles } = await build({
    ...options,
    bundle: true,
    write: false,
    alias: { 'react-native': 'react-native-web' },
    resolveExtensions: ['.web.tsx', '.web.ts', '.tsx', '.ts', '.web.js', '.js'],
    // Expo's compiled files import types as if they were values.
    conditions: ['expo-source'],
    external: ['@expo/devtools', 'module'],
    define: {
      __DEV__: 'false',
      'process.env.NODE_ENV': '"production"',
      'process.env': '{}',
      global: 'globalThis',
    },
    loader: { '.wasm': 'dataurl' },
  });
  return outputFiles?.[0]?.text ?? '';
}
