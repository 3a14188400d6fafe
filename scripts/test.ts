/** Everything that CI checks. What doesn't wait for something else runs at the same time. */
import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buildWebApp, exportApp } from './build';

const failures: string[] = [];
/** The lines in which Jest and Playwright name what has failed. */
const FAILED_TEST = /^(FAIL .+| {2}● (?!Console$).+| {4}\[\w+\] › .+)$/gm;

async function check(name: string, run: () => Promise<void> | void): Promise<void> {
  const start = Date.now();
  try {
    await run();
    console.log(`✓ ${name} (${Math.round((Date.now() - start) / 1000)} s)`);
  } catch (error) {
    const output = error instanceof Error ? error.message : String(error);
    failures.push(`✗ ${name}`, ...new Set(output.match(FAILED_TEST)));
    console.log(`✗ ${name}\n${output}`);
  }
}

/** Rejects with what the command printed. */
function command(line: string): Promise<void> {
  const [program = '', ...args] = line.split(' ');
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, { stdio: ['ignore', 'pipe', 'pipe'] });
    let output = '';
    const collect = (chunk: Buffer) => {
      output += chunk;
    };
    child.stdout.on('data', collect);
    child.stderr.on('data', collect);
    child.on('error', reject);
    child.on('close', code => (code === 0 ? resolve() : reject(new Error(output))));
  });
}

function buildForPhone(platform: 'android' | 'ios'): void {
  const output = mkdtempSync(join(tmpdir(), `${platform}-`));
  try {
    exportApp(platform, output);
  } finally {
    rmSync(output, { recursive: true, force: true });
  }
}

async function main(): Promise<void> {
  await Promise.all([
    check('types on a phone', () => command('tsc -p tsconfig.json')),
    check('types in a browser', () => command('tsc -p tsconfig.web.json')),
    check('types in Node', () => command('tsc -p tsconfig.node.json')),
    check('lint and format', () => command('biome ci --error-on-warnings')),
    check('imports go down only', () => command('tsx scripts/floors.ts')),
    check('native projects', () => command('tsx scripts/native/check.ts')),
    check('unit and screen tests', () => command('jest')),
  ]);
  await check('web bundle', buildWebApp);
  await check('Android bundle', () => buildForPhone('android'));
  await check('iOS bundle', () => buildForPhone('ios'));
  await check('the app in a browser', () => command('playwright test'));

  if (failures.length > 0) {
    // Last, and all in one place: of a long output many see only the end.
    console.log(`\nFailed:\n${failures.join('\n')}`);
    process.exitCode = 1;
  }
}

main();
