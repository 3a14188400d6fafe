/** What the native projects must hold. A new native module adds its line here. */
import type { Projects } from './projects';

export interface Need {
  /** Android's permissions. One that stands in no line must be blocked in app.json. */
  permissions?: string[];
  /** iOS ends an app that asks without its text: "Camera" is NSCameraUsageDescription. */
  usageTexts?: string[];
  has?: Partial<Record<keyof Projects, string[]>>;
  lacks?: Partial<Record<keyof Projects, string[]>>;
}

export const EVERY_BUILD: Record<string, Need> = {
  'the start': {
    has: {
      activity: ['getMainComponentName(): String = "veyapp"'],
      appDelegate: ['reactNativeFactoryModuleName = "veyapp"'],
    },
  },
  'the start window in light and dark': {
    has: {
      styles: ['windowSplashScreenAnimatedIcon', '#FFFFFF', '#101214'],
      startWindow: ['image="SplashScreenLogo"', 'name="SplashScreenBackground"'],
    },
  },
  'the ground of Android’s buttons is as dark as the app': {
    has: { activity: ['isAppearanceLightNavigationBars'] },
  },
  // Else the system's own menus and screens are English.
  'the language of an iPhone': {
    has: {
      xcodeProject: ['developmentRegion = "zh-Hans"'],
      infoPlist: ['<string>zh-Hans</string>'],
    },
  },
  'no phone mirrors the screens': { has: { manifest: ['android:supportsRtl="false"'] } },
  'what is being written outlasts a change of the text size': {
    has: { manifest: ['|fontScale|'] },
  },
  network: {
    permissions: ['INTERNET', 'ACCESS_NETWORK_STATE', 'CHANGE_NETWORK_STATE', 'ACCESS_WIFI_STATE'],
    usageTexts: ['LocalNetwork'],
  },
  notifications: { permissions: ['POST_NOTIFICATIONS', 'VIBRATE', 'WAKE_LOCK'] },
  camera: { permissions: ['CAMERA'], usageTexts: ['Camera'] },
  sound: {
    permissions: ['RECORD_AUDIO', 'MODIFY_AUDIO_SETTINGS'],
    usageTexts: ['Microphone'],
    // Recordings don't play in the background.
    lacks: { manifest: ['mediaPlayback'] },
  },
  // Without this mode iOS cuts a call off when the user looks at another app.
  calls: {
    permissions: ['BLUETOOTH'],
    has: {
      infoPlist: ['<string>audio</string>'],
      // Else Android takes the earpiece away in the middle of a call.
      callSound: ['oboe::Usage::VoiceCommunication', 'oboe::InputPreset::VoiceCommunication'],
      callHeadset: ['bluetoothHeadset == null && Build.VERSION.SDK_INT'],
    },
  },
  'web pages ask before they see or hear': {
    has: {
      webPages: [
        '使用摄像头或麦克风吗',
        '-> allow(request)',
        'isCaptureEnabled && photoIntent != null',
      ],
    },
  },
  album: {
    permissions: [
      'READ_MEDIA_IMAGES',
      'READ_MEDIA_VIDEO',
      'READ_MEDIA_VISUAL_USER_SELECTED',
      'READ_EXTERNAL_STORAGE',
      'WRITE_EXTERNAL_STORAGE',
    ],
    usageTexts: ['PhotoLibrary', 'PhotoLibraryAdd'],
  },
  'the file cache stays out of backups': {
    has: {
      manifest: ['@xml/secure_store_backup_rules', '@xml/secure_store_data_extraction_rules'],
      appDelegate: ['isExcludedFromBackup = true'],
    },
  },
  'shares of other apps': {
    has: {
      manifest: ['android.intent.action.SEND"', 'android.intent.action.SEND_MULTIPLE'],
      // Each is given to the app once.
      activity: [
        'if (savedInstanceState != null || isFromHistory) intent = Intent(',
        // A text file is no text.
        'shared.type = "text/*"',
      ],
      entitlements: ['group.com.chengyu.app'],
      // A contact comes as a file.
      shareExtension: ['<string>澄语</string>', 'if results.isEmpty'],
      // The App Store asks it of the extension, too.
      xcodeProject: ['PrivacyInfo.xcprivacy in expo-sharing-extension */,'],
    },
  },
  'nothing is collected before the person has agreed': {
    has: { manifest: ['"cn.jpush.android.service.InitProvider" tools:node="remove"'] },
  },
  contacts: { permissions: ['READ_CONTACTS'], usageTexts: ['Contacts'] },
  position: {
    permissions: ['ACCESS_FINE_LOCATION', 'ACCESS_COARSE_LOCATION'],
    usageTexts: ['LocationWhenInUse'],
    // For a page too, Android wants to be asked for both at once.
    has: { webPages: ['ACCESS_FINE_LOCATION, Manifest.permission.ACCESS_COARSE_LOCATION'] },
  },
};

/** Builds with different settings, and what each needs beyond the above. */
export const BUILDS: { settings: Record<string, string>; needs: Record<string, Need> }[] = [
  {
    settings: { EXPO_PUBLIC_LOCAL_SERVICE: '', EXPO_PUBLIC_PUSH_APP_KEY: 'the-key' },
    needs: {
      'no plain HTTP in production': { lacks: { manifest: ['usesCleartextTraffic="true"'] } },
      'the name of the Wi-Fi': { has: { entitlements: ['networking.wifi-info'] } },
      push: {
        has: {
          gradle: ['JPUSH_APPKEY: "the-key"'],
          keptClasses: ['-keep class cn.jpush.**', '-keep class cn.jiguang.**'],
          entitlements: ['aps-environment'],
          appDelegate: [
            'UNUserNotificationCenter.current().delegate = firstTap',
            'registerDeviceToken:',
            'networkDidReceiveMessage:',
            'jpushNotificationCenter:willPresentNotification:',
            'jpushNotificationCenter:didReceiveNotificationResponse:',
          ],
        },
      },
    },
  },
  {
    settings: { EXPO_PUBLIC_LOCAL_SERVICE: '10.0.0.5:8085:8903', EXPO_PUBLIC_PUSH_APP_KEY: '' },
    needs: {
      'plain HTTP to the local service': {
        has: { manifest: ['usesCleartextTraffic="true"'], infoPlist: ['NSAllowsLocalNetworking'] },
      },
      'any developer can sign it': { lacks: { entitlements: ['aps-environment', 'wifi-info'] } },
    },
  },
];
