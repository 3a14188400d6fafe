/** What the push vendor's library expects of the native projects. */
const { readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const {
  AndroidConfig,
  withAndroidManifest,
  withAppBuildGradle,
  withAppDelegate,
  withDangerousMod,
  withEntitlementsPlist,
} = require('expo/config-plugins');
const replaced = require('./replaced');

const PROVIDER = 'cn.jpush.android.service.InitProvider';
const KEY = process.env.EXPO_PUBLIC_PUSH_APP_KEY ?? '';

module.exports = config =>
  withEntitlement(withDelegate(withClasses(withoutProvider(withKey(config)))));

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

/**
 * Android starts a library's providers before any code of the app. This one begins to collect, which
 * nobody has agreed to by then.
 */
const withoutProvider = config =>
  withAndroidManifest(config, ({ modResults: manifest, ...project }) => {
    AndroidConfig.Manifest.ensureToolsAvailable(manifest);
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(manifest);
    const others = (application.provider ?? []).filter(({ $ }) => $['android:name'] !== PROVIDER);
    const removal = { $: { 'android:name': PROVIDER, 'tools:node': 'remove' } };
    application.provider = [...others, removal];
    return { ...project, modResults: manifest };
  });

/** Its compiled half finds Java classes by name, which a release would rename or leave out. */
const withClasses = config =>
  withDangerousMod(config, [
    'android',
    project => {
      const file = join(project.modRequest.platformProjectRoot, 'app/proguard-rules.pro');
      const end = '# Add any project specific keep options here:\n';
      const rules = ['cn.jpush', 'cn.jiguang'].flatMap(name => [
        `-keep class ${name}.** { *; }`,
        `-dontwarn ${name}.**`,
      ]);
      const contents = readFileSync(file, 'utf8');
      writeFileSync(file, replaced(contents, end, `${end}${rules.join('\n')}\n`));
      return project;
    },
  ]);

/** On iOS it calls the app delegate, and ends the app where a method is missing. */
const withDelegate = config =>
  withAppDelegate(config, delegate => {
    const methods = readFileSync(join(__dirname, 'push.swift'), 'utf8').replace(/^(?=.)/gm, '  ');
    const end = '}\n\nclass ReactNativeDelegate';
    const started = '    reactNativeFactory = factory\n';
    const changes = [
      ['import React\n', 'import React\nimport UserNotifications\n'],
      [started, `${started}    UNUserNotificationCenter.current().delegate = firstTap\n`],
      [end, `\n${methods}${end}`],
    ];
    delegate.modResults.contents = changes.reduce(
      (contents, [from, to]) => replaced(contents, from, to),
      delegate.modResults.contents,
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
