/** The share sheet lists the app by the extension's name, which the library leaves technical. */
const { readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withFinalizedMod } = require('expo/config-plugins');
const replaced = require('./replaced');

const nameOf = text => `<key>CFBundleDisplayName</key>\n    <string>${text}</string>`;

module.exports = config =>
  withFinalizedMod(config, [
    'ios',
    project => {
      const { platformProjectRoot } = project.modRequest;
      const file = join(platformProjectRoot, 'expo-sharing-extension/Info.plist');
      const contents = readFileSync(file, 'utf8');
      writeFileSync(file, replaced(contents, nameOf('$(PRODUCT_NAME)'), nameOf(config.name)));
      return project;
    },
  ]);
