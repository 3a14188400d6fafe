import { join } from 'node:path';
import { defineConfig } from '@playwright/test';
import { findChromium, findFirefox } from './scripts/browsers';

const firefox = findFirefox();

/**
 * So long one thing may take, in milliseconds. A test that passes costs nothing of it, however busy the
 * machine is with something else. How fast the app is, `npm run bench` says.
 */
const PATIENCE = 60_000;

export default defineConfig({
  testDir: 'e2e',
  // Whole, since a configuration elsewhere may build on this one.
  globalSetup: join(import.meta.dirname, 'e2e/support/build.ts'),
  timeout: 5 * PATIENCE,
  expect: { timeout: PATIENCE },
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  reporter: 'line',
  use: {
    actionTimeout: PATIENCE,
    viewport: { width: 390, height: 844 },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    // Whoever has allowed them is not asked.
    permissions: ['notifications'],
    screenshot: 'only-on-failure',
    // No trace: it would record the whole app's files in every test. `--trace on` gives one.
  },
  projects: [
    {
      name: 'Chromium',
      testIgnore: 'firefox.spec.ts',
      use: {
        launchOptions: { executablePath: await findChromium() },
        // On a button that still slides, a press can come down on it and go up beside it.
        reducedMotion: 'reduce',
      },
    },
    ...(firefox
      ? [
          {
            name: 'Firefox',
            testMatch: 'firefox.spec.ts',
            use: {
              browserName: 'firefox' as const,
              channel: 'moz-firefox',
              launchOptions: { executablePath: firefox },
            },
          },
        ]
      : []),
  ],
});
