/**
 * Android begins an activity anew with each change of the phone's settings that it doesn't list, and what
 * was being written there is gone. React Native follows these changes by itself.
 */
const { AndroidConfig, withAndroidManifest } = require('expo/config-plugins');

const FOLLOWED = ['fontScale', 'locale', 'layoutDirection', 'navigation'];

module.exports = config =>
  withAndroidManifest(config, manifest => {
    const activity = AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults);
    const listed = activity.$['android:configChanges'].split('|');
    activity.$['android:configChanges'] = [...new Set([...listed, ...FOLLOWED])].join('|');
    return manifest;
  });
