import { defineConfig } from '@playwright/test';
import { findChromium } from './scripts/chromium';

export default defineConfig({
  testDir: 'e2e',
  timeout: 60_000,
  expect: { timeout: 15_000 },
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  reporter: 'line',
  use: {
    viewport: { width: 390, height: 844 },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    // Whoever has allowed them is not asked.
    permissions: ['notifications'],
    // On a button that still slides, a press can come down on it and go up beside it.
    reducedMotion: 'reduce',
    screenshot: 'only-on-failure',
    // No trace: it would record the whole app's files in every test. `--trace on` gives one.
    launchOptions: { executablePath: await findChromium() },
  },
});
