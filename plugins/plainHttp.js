/**
 * The local service and the development servers speak plain HTTP, which a phone allows a release only
 * when told so.
 */
const { AndroidConfig, withAndroidManifest, withInfoPlist } = require('expo/config-plugins');

// Both also say no: the project may be left from a build for one of them.
const allowOnAndroid = config =>
  withAndroidManifest(config, manifest => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(manifest.modResults);
    const isPlain = Boolean(process.env.EXPO_PUBLIC_LOCAL_SERVICE) || isForDevelopment();
    application.$['android:usesCleartextTraffic'] = String(isPlain);
    return manifest;
  });

/** One or the other: where the local network is allowed, iOS ignores a permission for all servers. */
const allowOnIos = config =>
  withInfoPlist(config, infoPlist => {
    infoPlist.modResults.NSAppTransportSecurity = isForDevelopment()
      ? { NSAllowsArbitraryLoads: true }
      : { NSAllowsLocalNetworking: true };
    return infoPlist;
  });

const isForDevelopment = () => process.env.EXPO_PUBLIC_ENV === 'dev';

module.exports = config => allowOnIos(allowOnAndroid(config));
