/** For a native module that screens import and no test uses: a test that does mocks its file in platform/. */

/** Called when the notification sounds are loaded, which the connection does. */
export const setAudioModeAsync = async () => {};

/** Nobody refuses the microphone. */
export const getRecordingPermissionsAsync = async () => ({ granted: true });
