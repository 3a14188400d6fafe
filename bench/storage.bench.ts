/** The database as a phone has it, and as a browser has it. */
import './appInNode';
import type { Measure } from './measure';
import { runModule, withBrowser } from './page';

export async function run(): Promise<Measure[]> {
  console.debug = () => {};
  const { measureDatabase } = await import('./database');
  const inNode = await measureDatabase();
  const inPage = await withBrowser(async browser =>
    runModule<Measure[]>(
      await browser.newPage(),
      'http://localhost',
      "import { measureDatabase } from './bench/database'; export const result = measureDatabase();",
    ),
  );
  return [
    ...inNode,
    ...inPage.map(measure => ({ ...measure, what: `in a browser: ${measure.what}` })),
  ];
}
