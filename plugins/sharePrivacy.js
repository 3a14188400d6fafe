/**
 * The App Store takes no extension that reads settings or the dates of files without saying why. The
 * library's share extension reads both and says nothing: it takes the app's own privacy manifest along.
 */
const { withXcodeProject } = require('expo/config-plugins');

const MANIFEST = 'PrivacyInfo.xcprivacy';

module.exports = config =>
  withXcodeProject(config, xcode => {
    const project = xcode.modResults;
    const { target } = project.getTarget('com.apple.product-type.app-extension');
    const phases = project.hash.project.objects.PBXResourcesBuildPhase;
    const { files } = phases[target.buildPhases.find(({ value }) => value in phases).value];
    if (files.some(({ comment }) => comment.startsWith(MANIFEST))) return xcode;

    const references = Object.entries(project.pbxFileReferenceSection());
    const [fileRef] = references.find(([, { path }]) => path?.includes(MANIFEST));
    const file = { uuid: project.generateUuid(), fileRef, basename: MANIFEST, group: target.name };
    project.addToPbxBuildFileSection(file);
    files.push({ value: file.uuid, comment: `${MANIFEST} in ${target.name}` });
    return xcode;
  });
