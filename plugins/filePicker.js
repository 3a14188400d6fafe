/**
 * A call's screen takes an iPhone's file picker away, of which the library never hears: it let nobody pick
 * another file until the app was started anew. package.json has it compiled, should it ever come ready-made.
 */
const changedLibrary = require('./changedLibrary');

const IS_PICKING = 'if pickingContext != nil';
const IS_SHOWN = 'appContext?.utilities?.currentViewController() is UIDocumentPickerViewController';

module.exports = config =>
  changedLibrary(
    config,
    'expo-document-picker/ios',
    [['DocumentPickerModule.swift', `${IS_PICKING} {`, `${IS_PICKING}, ${IS_SHOWN} {`]],
    'ios',
  );
