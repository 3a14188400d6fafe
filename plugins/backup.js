/**
 * Keeps the file cache, which can be fetched again, out of an iPhone's backups. Android's hold no
 * files at all, by the rules that the secure store brings.
 */
const { withAppDelegate } = require('expo/config-plugins');
const replaced = require('./replaced');

const START = '    let delegate = ReactNativeDelegate()\n';

const EXCLUSION = `    var fileCache = FileManager.default.urls(for: .documentDirectory, in: .userDomainMask)[0]
      .appendingPathComponent("VeyAppCache", isDirectory: true)
    var backup = URLResourceValues()
    backup.isExcludedFromBackup = true
    try? FileManager.default.createDirectory(at: fileCache, withIntermediateDirectories: true)
    try? fileCache.setResourceValues(backup)

`;

module.exports = config =>
  withAppDelegate(config, delegate => {
    delegate.modResults.contents = replaced(delegate.modResults.contents, START, EXCLUSION + START);
    return delegate;
  });
