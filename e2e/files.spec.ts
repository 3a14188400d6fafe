/** The browser half of the file module, which needs a real browser. */
import { build } from 'esbuild';
import type { FileSystem } from '../src/platform/storage/files.types';
import { WHAT_FILES_DO } from '../test/files';
import { expect, test } from './support/fixtures';

declare const files: FileSystem;

test('files are written, downloaded, read, moved and removed', async ({ phone, service }) => {
  const { outputFiles } = await build({
    stdin: {
      resolveDir: process.cwd(),
      contents: `
        import { files } from './src/platform/storage/files.web';
        import { useFiles } from './test/files';
        Object.assign(globalThis, { files, useFiles });`,
    },
    bundle: true,
    write: false,
  });
  await phone.addScriptTag({ content: outputFiles[0]?.text ?? '' });
  expect(await phone.evaluate('useFiles(files)')).toEqual(WHAT_FILES_DO);

  const found = await phone.evaluate(async address => {
    const path = `${files.documentDirectory}/download`;
    const hasFailed = await files.download(`${address}/gone.js`, path).catch(() => true);
    const isThere = await files.exists(path);
    await files.download(`${address}/offline.js`, path);
    const left = await files.list(files.temporaryDirectory);
    return { hasFailed, isThere, text: await files.readText(path), left };
  }, service.httpUrl);
  expect(found).toEqual({
    hasFailed: true,
    isThere: false,
    text: expect.stringContaining('addEventListener'),
    left: [],
  });
});
