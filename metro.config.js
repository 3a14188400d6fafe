const path = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { buildEditorPage } = require('./scripts/editorPage');

const config = getDefaultConfig(__dirname);

// For a machine that builds several things at once.
if (process.env.METRO_WORKERS) config.maxWorkers = Number(process.env.METRO_WORKERS);

// A phone's build would take all of `public` along for the one page that it has inside. None of it is
// for that page, and it is 22 MB.
if (process.argv.some(word => /^(export:embed|run:)/.test(word))) {
  process.env.EXPO_PUBLIC_FOLDER = 'no-public-files';
}

// The web database is a WebAssembly module.
config.resolver.assetExts.push('wasm');

// What the service keeps on disk changes all the time and is none of the app's.
config.resolver.blockList = ['.data', 'dist', 'test-results'].map(
  folder => new RegExp(`^${RegExp.escape(path.join(__dirname, folder))}/`),
);

// A change to the editor's page shows after a restart.
const editorPage = buildEditorPage();

/** React Native Web's own does nothing. All its lists use this one instead. */
const refreshControl = path.join(__dirname, 'src/platform/screen/refreshControl.web.tsx');

const sqliteFiles = path.join(__dirname, 'src/platform/storage/sqliteFiles.web.js');

config.resolver.resolveRequest = (context, name, platform) => {
  if (name === 'editor-page') return { type: 'sourceFile', filePath: editorPage };
  // Animated would bring the lists into the first load for two components that nobody uses.
  if (platform === 'web' && /\/Animated(Flat|Section)List$/.test(name)) return { type: 'empty' };
  if (platform === 'web' && /\/exports\/RefreshControl$/.test(name))
    return { type: 'sourceFile', filePath: refreshControl };
  if (/\/AccessHandlePoolVFS$/.test(name)) return { type: 'sourceFile', filePath: sqliteFiles };
  return context.resolveRequest(context, name, platform);
};

module.exports = config;
