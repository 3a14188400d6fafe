/** Where the voice of a call comes from on Android. */
const changedLibrary = require('./changedLibrary');

/**
 * A call has its earpiece, its volume keys and its echo canceller only while the app plays and records as
 * one, which the sound library never says. Only calls use that library.
 */
const CALLBACK = '->setDataCallback(shared_from_this())';
const PLAYS =
  '->setUsage(oboe::Usage::VoiceCommunication)->setContentType(oboe::ContentType::Speech)';
const RECORDS = '->setInputPreset(oboe::InputPreset::VoiceCommunication)';

/**
 * From Android 12 on a Bluetooth headset is chosen among the sound devices, for which nobody need be asked.
 * The library still wants a permission first, and leaves the voice in the earpiece without it.
 */
const PERMISSION = '    String p = Build.VERSION.SDK_INT >= Build.VERSION_CODES.S ?';
const WITHOUT_PERMISSION = `    if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.S) {
      bluetoothAdapter = BluetoothAdapter.getDefaultAdapter();
      if (bluetoothAdapter == null || bluetoothState != State.UNINITIALIZED) return;
      audioManager.registerAudioDeviceCallback(bluetoothAudioDeviceCallback, null);
      bluetoothState = State.HEADSET_UNAVAILABLE;
      return;
    }
`;
const UPDATE = `  public void updateDevice() {
    if (bluetoothState == State.UNINITIALIZED || bluetoothHeadset == null`;

/**
 * Where no sensor turns the screen off at the ear, as on most tablets, the library ends by asking for a
 * screen that stays on.
 */
const STAYS_ON = 'setKeepScreenOn(false);\n        turnScreenOn();';
const MAY_GO_OFF = 'turnScreenOn();\n        setKeepScreenOn(false);';

module.exports = config =>
  changedLibrary(
    changedLibrary(config, 'react-native-audio-api/android/src/main/cpp/audioapi/android/core', [
      ['AudioPlayer.cpp', CALLBACK, CALLBACK + PLAYS],
      ['AndroidAudioRecorder.cpp', CALLBACK, CALLBACK + RECORDS],
    ]),
    'react-native-incall-manager/android/src/main/java/com/zxcpoiu/incallmanager',
    [
      ['InCallManagerModule.java', STAYS_ON, MAY_GO_OFF],
      ['AppRTC/AppRTCBluetoothManager.java', PERMISSION, WITHOUT_PERMISSION + PERMISSION],
      [
        'AppRTC/AppRTCBluetoothManager.java',
        UPDATE,
        `${UPDATE} && Build.VERSION.SDK_INT < Build.VERSION_CODES.S`,
      ],
    ],
  );
