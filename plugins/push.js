/** What the push vendor's library expects of the native projects. */
const { readFileSync } = require('node:fs');
const { join } = require('node:path');
const {
  withAppBuildGradle,
  withAppDelegate,
  withEntitlementsPlist,
} = require('expo/config-plugins');
const replaced = require('./replaced');

const KEY = process.env.EXPO_PUBLIC_PUSH_APP_KEY ?? '';

module.exports = config => withEntitlement(withDelegate(withKey(config)));

/** On Android the library reads its key from the manifest. */
const withKey = config =>
  withAppBuildGradle(config, gradle => {
    gradle.modResults.contents = replaced(
      gradle.modResults.contents,
      'defaultConfig {',
      `defaultConfig {
        manifestPlaceholders = [
            JPUSH_PKGNAME: "${config.android.package}",
            JPUSH_APPKEY: "${KEY}",
            JPUSH_CHANNEL: "dev"
        ]`,
    );
    return gradle;
  });

/** On iOS it calls the app delegate, and ends the app where a method is missing. */
const withDelegate = config =>
  withAppDelegate(config, delegate => {
    const methods = readFileSync(join(__dirname, 'push.swift'), 'utf8').replace(/^(?=.)/gm, '  ');
    const end = '}\n\nclass ReactNativeDelegate';
    const contents = replaced(delegate.modResults.contents, end, `\n${methods}${end}`);
    delegate.modResults.contents = replaced(
      contents,
      'import React\n',
      'import React\nimport UserNotifications\n',
    );
    return delegate;
  });

/**
 * Only with a key: a free developer account can't sign an app that asks for pushes. Xcode turns
 * "development" into "production" when it exports for the store.
 */
const withEntitlement = config =>
  withEntitlementsPlist(config, entitlements => {
    if (KEY) entitlements.modResults['aps-environment'] = 'development';
    return entitlements;
  });
