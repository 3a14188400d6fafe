/** A browser for the figures, and the app's own code in a page of its own. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from '@playwright/test';
import { type BuildOptions, build } from 'esbuild';
import { findChromium } from '../scripts/browsers';
import { buildWebApp } from '../scripts/build';

/**
 * With a profile on disk, as people have it: a private window passes every access to a file on to
 * another process, which makes the database twenty times slower.
 */
export async function withBrowser<Result>(
  use: (page: Page) => Promise<Result>,
  args: string[] = [],
): Promise<Result> {
  const profile = mkdtempSync(join(tmpdir(), 'profile-'));
  const browser = await chromium.launchPersistentContext(profile, {
    executablePath: await findChromium(),
    args,
    viewport: { width: 390, height: 844 },
    // Whoever has allowed them is not asked.
    permissions: ['notifications'],
  });
  try {
    return await use(await browser.newPage());
  } finally {
    await browser.close();
    rmSync(profile, { recursive: true, force: true });
  }
}

/** Where the exported app lies; it is built when something has changed. */
export function exportedApp(): string {
  if (process.env.WEB_ROOT) return process.env.WEB_ROOT;
  buildWebApp();
  return 'dist';
}

/** Opens an empty page in which the app's database works. No server needs to be there. */
export async function openBlankPage(page: Page, origin: string): Promise<void> {
  const worker = await bundle({ entryPoints: ['node_modules/expo-sqlite/web/worker.ts'] });
  await page.route(`${origin}/blank/`, route =>
    route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
  );
  await page.route(`${origin}/**/worker`, route =>
    route.fulfill({ contentType: 'text/javascript', body: worker }),
  );
  await page.goto(`${origin}/blank/`);
}

type Functions = Record<string, (...args: never[]) => unknown>;

/** Loads a module into the page. Resolves to what calls its functions there. */
export async function addModule<Module extends Functions>(page: Page, path: string) {
  await page.addScriptTag({ content: await bundle({ entryPoints: [path], globalName: 'bench' }) });
  return <Name extends keyof Module & string>(name: Name, ...args: Parameters<Module[Name]>) =>
    page.evaluate<Awaited<ReturnType<Module[Name]>>>(`bench.${name}(...${JSON.stringify(args)})`);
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
      // The app's own bundler turns a worker's module into its address.
      'require.unstable_resolveWorker': 'String',
    },
    loader: { '.wasm': 'dataurl' },
  });
  return outputFiles?.[0]?.text ?? '';
}
