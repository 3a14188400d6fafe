/** A photo of twelve megapixels goes through the gate, with a classifier that has yet to load. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { pickWith } from '../e2e/support/devices';
import { signIn } from '../e2e/support/fixtures';
import { startService } from '../server/service';
import { type Measure, median } from './measure';
import { exportedApp, withBrowser } from './page';

const ROUNDS = 3;

export async function run(): Promise<Measure[]> {
  const service = await startService({ webRoot: exportedApp(), seed: 'people and conversations' });
  const noise = { type: 'gaussian', mean: 128, sigma: 20 } as const;
  const create = { width: 4000, height: 3000, channels: 3, background: 'grey', noise } as const;
  // Handed over as a path: bytes would pass through the page, which then clears them away for long.
  const folder = mkdtempSync(join(tmpdir(), 'photo-'));
  const photo = join(folder, 'photo.jpg');
  await sharp({ create }).jpeg().toFile(photo);

  const holds = await withBrowser(async page => {
    await page.goto(service.httpUrl);
    await page.getByRole('button', { name: '同意并继续' }).click();
    await signIn(page, '张伟');
    const longest: number[] = [];
    while (longest.length < ROUNDS) {
      await page.getByRole('button', { name: '李娜会话' }).click();
      // The credentials are asked for as soon as the gate has let it pass.
      const passed = page.waitForRequest('**/getStsToken');
      await pickWith(page, '相册', photo);
      const watch = await page.evaluateHandle(() => {
        const seen = { longest: 0, last: performance.now() };
        setInterval(() => {
          seen.longest = Math.max(seen.longest, performance.now() - seen.last);
          seen.last = performance.now();
        });
        return seen;
      });
      await passed;
      longest.push((await watch.jsonValue()).longest);
      await page.reload();
    }
    return longest;
  });
  await service.stop();
  rmSync(folder, { recursive: true });
  const what = 'longest hold of the page while a photo is moderated';
  return [{ what, value: median(holds), limit: 100, unit: 'ms', atMost: 1 }];
}
