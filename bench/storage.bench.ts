/** The database as a phone has it, and as a browser has it. */
import './appInNode';
import type { Measure } from './measure';
import { addModule, openBlankPage, withBrowser } from './page';

export async function run(): Promise<Measure[]> {
  console.debug = () => {};
  const { measureDatabase, measureLongHistory } = await import('./database');
  const inNode = [...(await measureDatabase()), await measureLongHistory()];
  const inPage = await withBrowser(async page => {
    await openBlankPage(page, 'http://localhost');
    const call = await addModule<typeof import('./database')>(page, 'bench/database.ts');
    return call('measureDatabase');
  });
  return [
    ...inNode,
    ...inPage.map(measure => ({ ...measure, what: `in a browser: ${measure.what}` })),
  ];
}
