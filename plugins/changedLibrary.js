/** Changes the source of a library that each build compiles anew: a file, what stands there, what takes its place. */
const { readFileSync, renameSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod } = require('expo/config-plugins');
const replaced = require('./replaced');

module.exports = (config, folder, changes, platform = 'android') =>
  withDangerousMod(config, [
    platform,
    project => {
      for (const [name, from, to] of changes) {
        const file = join(project.modRequest.projectRoot, 'node_modules', folder, name);
        const source = replaced(readFileSync(file, 'utf8'), from, to);
        // Several installations may share the file itself.
        const own = `${file}.${process.pid}`;
        writeFileSync(own, source);
        renameSync(own, file);
      }
      return project;
    },
  ]);
