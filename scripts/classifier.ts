/** Packs the picture classifier with its model: a script for browsers, a page for phones. */
import { mkdirSync, statSync, writeFileSync } from 'node:fs';
import { buildSync } from 'esbuild';

const SOURCE = 'src/platform/recognition/classifier.dom/main.ts';
const INPUTS = [SOURCE, 'scripts/classifier.ts', 'assets/nsfw/weights.bin', 'package-lock.json'];
const SCRIPT = 'public/nsfw/classifier.js';
const PAGE = 'assets/nsfw/index.html';

export function buildClassifier(): void {
  const changedAt = (path: string) => statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0;
  if (Math.min(changedAt(SCRIPT), changedAt(PAGE)) > Math.max(...INPUTS.map(changedAt))) return;
  const { outputFiles } = buildSync({
    entryPoints: [SOURCE],
    bundle: true,
    minify: true,
    // A phone that gets no updates has the web view it was sold with.
    target: 'chrome61',
    loader: { '.bin': 'binary', '.wasm': 'binary' },
    write: false,
  });
  const script = outputFiles[0]?.text ?? '';
  mkdirSync('public/nsfw', { recursive: true });
  writeFileSync(SCRIPT, script);
  writeFileSync(PAGE, `<!doctype html><meta charset="utf-8"><script>${script}</script>`);
}
