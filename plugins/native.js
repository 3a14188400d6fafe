/** What `expo prebuild` writes into the native projects beyond Expo's own settings. */
const { withAppBuildGradle, withMainActivity } = require('expo/config-plugins');

const ROOT = 'veyapp';

module.exports = config => withPushKey(withRootName(config));

/** The name under which index.ts registers the root component. */
const withRootName = config =>
  withMainActivity(config, activity => {
    activity.modResults.contents = replaced(
      activity.modResults.contents,
      'getMainComponentName(): String = "main"',
      `getMainComponentName(): String = "${ROOT}"`,
    );
    return activity;
  });

/** The push vendor reads its key from the manifest. */
const withPushKey = config =>
  withAppBuildGradle(config, gradle => {
    gradle.modResults.contents = replaced(
      gradle.modResults.contents,
      'defaultConfig {',
      `defaultConfig {
        manifestPlaceholders = [
            JPUSH_PKGNAME: "${config.android.package}",
            JPUSH_APPKEY: "${process.env.EXPO_PUBLIC_PUSH_APP_KEY ?? ''}",
            JPUSH_CHANNEL: "dev"
        ]`,
    );
    return gradle;
  });

function replaced(text, from, to) {
  if (text.includes(to)) return text;
  if (!text.includes(from)) throw new Error(`the native template has no "${from}"`);
  return text.replace(from, to);
}
