/** What the library's share extension lacks, through which an iPhone's other apps hand things over. */
const { readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withFinalizedMod } = require('expo/config-plugins');
const replaced = require('./replaced');

/** The share sheet lists the app by the extension's name, which the library leaves technical. */
const nameOf = text => `<key>CFBundleDisplayName</key>\n    <string>${text}</string>`;

const END = '    return results\n';

/** A contact counts as text there, but comes as data: the sheet would close, and nothing arrive. */
const LEFT_OVER = `    if results.isEmpty {
      for provider in items.flatMap({ $0.attachments ?? [] }) {
        if let file = await handleFile(provider, type: .file, utType: .data) {
          results.append(file)
        }
      }
    }
`;

module.exports = config =>
  withFinalizedMod(config, [
    'ios',
    project => {
      const { platformProjectRoot } = project.modRequest;
      for (const [name, from, to] of [
        ['Info.plist', nameOf('$(PRODUCT_NAME)'), nameOf(config.name)],
        ['ShareIntoViewController.swift', END, LEFT_OVER + END],
      ]) {
        const file = join(platformProjectRoot, 'expo-sharing-extension', name);
        writeFileSync(file, replaced(readFileSync(file, 'utf8'), from, to));
      }
      return project;
    },
  ]);
