/** An iPhone shows its own menus, camera and viewers in a language that the app says it speaks. */
const { withXcodeProject } = require('expo/config-plugins');

const CHINESE = '"zh-Hans"';

module.exports = config =>
  withXcodeProject(config, xcode => {
    // For all targets: each takes it into its Info.plist.
    const { firstProject } = xcode.modResults.getFirstProject();
    firstProject.developmentRegion = CHINESE;
    firstProject.knownRegions = [CHINESE, 'Base'];
    return xcode;
  });
