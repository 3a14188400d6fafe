/** The app is Chinese, whatever the phone speaks. */
const { AndroidConfig, withAndroidManifest, withXcodeProject } = require('expo/config-plugins');

const CHINESE = '"zh-Hans"';

module.exports = config => onIos(onAndroid(config));

/** A phone in Arabic or Uyghur would mirror each screen, against the fingers and the moving pictures. */
const onAndroid = config =>
  withAndroidManifest(config, manifest => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(manifest.modResults);
    application.$['android:supportsRtl'] = 'false';
    // Some library may say otherwise.
    application.$['tools:replace'] = 'android:supportsRtl';
    return manifest;
  });

/** An iPhone shows its own menus, camera and viewers in a language that the app says it speaks. */
const onIos = config =>
  withXcodeProject(config, xcode => {
    // For all targets: each takes it into its Info.plist.
    const { firstProject } = xcode.modResults.getFirstProject();
    firstProject.developmentRegion = CHINESE;
    firstProject.knownRegions = [CHINESE, 'Base'];
    return xcode;
  });
