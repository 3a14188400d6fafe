/**
 * Android gives a call its earpiece, its volume keys and its echo canceller only while the app plays
 * and records as one, which the sound library never says. Only calls use that library.
 */
const changedLibrary = require('./changedLibrary');

const CALLBACK = '->setDataCallback(shared_from_this())';
const as = use => [CALLBACK, CALLBACK + use];

module.exports = config =>
  changedLibrary(config, 'react-native-audio-api/android/src/main/cpp/audioapi/android/core', {
    'AudioPlayer.cpp': as(
      '->setUsage(oboe::Usage::VoiceCommunication)->setContentType(oboe::ContentType::Speech)',
    ),
    'AndroidAudioRecorder.cpp': as('->setInputPreset(oboe::InputPreset::VoiceCommunication)'),
  });
