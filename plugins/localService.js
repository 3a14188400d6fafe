/**
 * The local service speaks plain HTTP, which Android allows a release only when told so. iOS allows
 * it by itself within the local network.
 */
const { AndroidConfig, withAndroidManifest } = require('expo/config-plugins');

module.exports = config =>
  withAndroidManifest(config, manifest => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(manifest.modResults);
    const isLocal = Boolean(process.env.EXPO_PUBLIC_LOCAL_SERVICE);
    // Also "false": the project may be left from a build for the local service.
    application.$['android:usesCleartextTraffic'] = String(isLocal);
    return manifest;
  });
