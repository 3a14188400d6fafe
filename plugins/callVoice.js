/**
 * Android gives a call its earpiece, its volume keys and its echo canceller only while the app plays
 * and records as one, which the sound library never says. Only calls use that library, and each build
 * compiles it anew, so its source is changed here.
 */
const { readFileSync, renameSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod } = require('expo/config-plugins');
const replaced = require('./replaced');

const SOURCES = 'node_modules/react-native-audio-api/android/src/main/cpp/audioapi/android/core';

const USES = {
  'AudioPlayer.cpp':
    '->setUsage(oboe::Usage::VoiceCommunication)->setContentType(oboe::ContentType::Speech)',
  'AndroidAudioRecorder.cpp': '->setInputPreset(oboe::InputPreset::VoiceCommunication)',
};

module.exports = config =>
  withDangerousMod(config, [
    'android',
    project => {
      for (const [name, use] of Object.entries(USES)) {
        const file = join(project.modRequest.projectRoot, SOURCES, name);
        const callback = '->setDataCallback(shared_from_this())';
        const source = replaced(readFileSync(file, 'utf8'), callback, callback + use);
        // Several installations may share the file itself.
        const own = `${file}.${process.pid}`;
        writeFileSync(own, source);
        renameSync(own, file);
      }
      return project;
    },
  ]);
