/** Makes one HTML text of the document editor's page, as a module that the bundler can take. */
const { createHash } = require('node:crypto');
const { existsSync, mkdirSync, readFileSync, writeFileSync } = require('node:fs');
const { dirname, join } = require('node:path');
const { buildSync } = require('esbuild');

const SOURCE = join(__dirname, '../src/cloud/editor/page.dom');
const MODULE = join(__dirname, '../.generated/editorPage.js');

/** Returns the module's path. */
function buildEditorPage() {
  const text = `export default ${JSON.stringify(page())};\n`;
  mkdirSync(dirname(MODULE), { recursive: true });
  if (!existsSync(MODULE) || readFileSync(MODULE, 'utf8') !== text) writeFileSync(MODULE, text);
  return MODULE;
}

/** A web view that is too old even to read the page's script says so, in the oldest of words. */
const COMPLAINT = `if (window.ReactNativeWebView && !document.querySelector('[contenteditable]'))
  ReactNativeWebView.postMessage('{"type":"content-refused"}')`;

function page() {
  // With one letter beyond ASCII, a phone would store the whole text at twice the size.
  const script = bundle('main.ts').replace(
    /[\u0080-\uffff]/g,
    letter => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
  // Only these very scripts run, whatever a document holds.
  const hashes = [script, COMPLAINT].map(hashOf).join(' ');
  const policy = [
    "default-src 'none'",
    `script-src ${hashes}`,
    "style-src 'unsafe-inline'",
    'img-src https: http: data:',
    "base-uri 'none'",
    "form-action 'none'",
  ].join('; ');
  return `<!doctype html><html lang="zh-CN"><head><meta charset="UTF-8">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no">
<meta http-equiv="Content-Security-Policy" content="${policy}">
<title>Vey Cloud Document Editor</title><style>${bundle('page.css')}</style></head>
<body><div id="root"></div><script>${script}</script><script>${COMPLAINT}</script></body></html>`;
}

const hashOf = text => `'sha256-${createHash('sha256').update(text).digest('base64')}'`;

/** esbuild writes no "</script>". */
function bundle(file) {
  const { outputFiles } = buildSync({
    entryPoints: [join(SOURCE, file)],
    bundle: true,
    minify: true,
    write: false,
    target: ['chrome61', 'safari15'],
  });
  return outputFiles[0].text;
}

module.exports = { buildEditorPage };
