/** `npm run bench`, or `npm run bench -- packets` for some of the files in bench/. */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Measure } from '../bench/measure';

async function main(): Promise<void> {
  const wanted = process.argv.slice(2);
  const files = readdirSync('bench')
    .filter(name => name.endsWith('.bench.ts'))
    .filter(name => wanted.length === 0 || wanted.some(word => name.includes(word)));

  for (const file of files) {
    const { run } = (await import(join(process.cwd(), 'bench', file))) as {
      run(): Promise<Measure[]>;
    };
    for (const measure of await run()) report(measure);
  }
}

function report({ what, value, limit, unit, atLeast, atMost }: Measure): void {
  const ratio = value / limit;
  const isMet =
    (atLeast === undefined || ratio >= atLeast) && (atMost === undefined || ratio <= atMost);
  const aim =
    atLeast !== undefined ? `at least ${atLeast}` : atMost !== undefined ? `at most ${atMost}` : '';
  console.log(
    `${isMet ? '✓' : '✗'} ${what}: ${short(value)} ${unit}, limit ${short(limit)}, ratio ${ratio.toFixed(2)} ${aim && `(${aim})`}`,
  );
  if (!isMet) process.exitCode = 1;
}

const short = (value: number) => value.toLocaleString('en', { maximumSignificantDigits: 3 });

main();
