/** Exports the web app to dist/ when something that goes into it has changed since the last time. */
import { execFileSync, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join, normalize } from 'node:path';

/** Run by Node itself: by its name alone Windows finds no tool. */
const TSX = require.resolve('tsx/cli');
export const EXPO = require.resolve('expo/bin/cli');

const OUTPUT = 'dist';
const MARK = join(OUTPUT, '.built-from');
/** Made by the build itself, from what is among its inputs. */
const GENERATED = ['public/emoji', 'public/nsfw', 'assets/nsfw/index.html'].map(normalize);
const INPUTS = [
  'src',
  'assets',
  'public',
  'index.web.ts',
  'app.json',
  'metro.config.js',
  'scripts/editorPage.js',
  'package-lock.json',
];

export function buildWebApp(): void {
  const state = fingerprint(INPUTS);
  if (existsSync(MARK) && readFileSync(MARK, 'utf8') === state) return;
  console.log('Building the web app …');
  rmSync(OUTPUT, { recursive: true, force: true });
  exportApp('web', OUTPUT);
  writeFileSync(MARK, state);
}

/** Throws with the bundler's own words. */
export function exportApp(platform: 'web' | 'android' | 'ios', output: string): void {
  generateFiles();
  const { status, stdout, stderr } = spawnSync(
    process.execPath,
    [EXPO, 'export', '-p', platform, '--output-dir', output],
    {
      env: { ...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' },
      encoding: 'utf8',
    },
  );
  if (status !== 0)
    throw new Error(`The ${platform} bundle could not be built:\n${stdout}${stderr}`);
}

export function generateFiles(): void {
  execFileSync(process.execPath, [TSX, join(__dirname, 'generate.ts')], { stdio: 'inherit' });
}

function fingerprint(paths: readonly string[]): string {
  const hash = createHash('sha256');
  const add = (path: string) => {
    if (GENERATED.includes(path)) return;
    if (statSync(path).isDirectory()) {
      for (const name of readdirSync(path).sort()) add(join(path, name));
    } else if (!/\.test\.tsx?$/.test(path)) {
      hash.update(path).update(readFileSync(path));
    }
  };
  for (const path of paths) add(path);
  return hash.digest('hex');
}
