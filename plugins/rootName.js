/** Both systems start the root component under the name that index.ts registers. */
const { withAppDelegate, withMainActivity } = require('expo/config-plugins');
const replaced = require('./replaced');

const ROOT = 'veyapp';

module.exports = config => onIos(onAndroid(config));

const onAndroid = config =>
  withMainActivity(config, activity => {
    activity.modResults.contents = replaced(
      activity.modResults.contents,
      'getMainComponentName(): String = "main"',
      `getMainComponentName(): String = "${ROOT}"`,
    );
    return activity;
  });

const onIos = config =>
  withAppDelegate(config, delegate => {
    const window = '  var window: UIWindow?\n';
    delegate.modResults.contents = replaced(
      delegate.modResults.contents,
      window,
      `${window}  let reactNativeFactoryModuleName = "${ROOT}"\n`,
    );
    return delegate;
  });
