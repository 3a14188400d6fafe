/** The Android and iOS projects as `expo prebuild` writes them, made outside the tree. */
import { execFile } from 'node:child_process';
import { cpSync, globSync, readFileSync, symlinkSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';

const INPUTS = ['app.json', 'package.json', 'plugins', 'assets'];

const FILES = {
  manifest: 'android/app/src/main/AndroidManifest.xml',
  gradle: 'android/app/build.gradle',
  keptClasses: 'android/app/proguard-rules.pro',
  activity: 'android/app/src/main/java/**/MainActivity.kt',
  styles: 'android/app/src/main/res/values*/{styles,colors}.xml',
  infoPlist: 'ios/*/Info.plist',
  entitlements: 'ios/*/*.entitlements',
  appDelegate: 'ios/*/AppDelegate.swift',
  startWindow: 'ios/*/SplashScreen.storyboard',
  xcodeProject: 'ios/*/project.pbxproj',
  callSound: 'node_modules/react-native-audio-api/android/src/main/cpp/audioapi/android/core/*.cpp',
  callHeadset:
    'node_modules/react-native-incall-manager/android/src/main/java/**/AppRTCBluetoothManager.java',
  webPages:
    'node_modules/react-native-webview/android/src/main/java/**/RNCWeb{ChromeClient,ViewModuleImpl}.java',
  shareExtension: 'ios/expo-sharing-extension/*.{plist,swift}',
};

/** The texts of the files that are checked. */
export type Projects = Record<keyof typeof FILES, string>;

export async function prebuild(
  folder: string,
  settings: Record<string, string>,
): Promise<Projects> {
  for (const input of INPUTS) cpSync(input, join(folder, input), { recursive: true });
  symlinkSync(resolve('node_modules'), join(folder, 'node_modules'));
  await promisify(execFile)(resolve('node_modules/.bin/expo'), ['prebuild', '--no-install'], {
    cwd: folder,
    env: { ...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', ...settings },
  });
  const read = (pattern: string) =>
    globSync(join(folder, pattern))
      .map(file => readFileSync(file, 'utf8'))
      .join('\n');
  const texts = Object.entries(FILES).map(([name, pattern]) => [name, read(pattern)]);
  return Object.fromEntries(texts);
}

/** What the installed app asks for: Gradle merges the libraries' manifests into the app's. */
export function androidPermissions(manifest: string): string[] {
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8'));
  const libraries = globSync(
    Object.keys(dependencies).map(
      name => `node_modules/${name}/android/src/main/AndroidManifest.xml`,
    ),
  ).map(file => readFileSync(file, 'utf8').replace(/<!--.*?-->/gs, ''));
  const tags = [manifest, ...libraries].join().match(/<uses-permission[^>]*>/g) ?? [];
  const nameOf = (tag: string) => /"android\.permission\.(\w+)"/.exec(tag)?.[1] ?? [];
  const removed = tags.filter(tag => tag.includes('tools:node="remove"')).flatMap(nameOf);
  return [...new Set(tags.flatMap(nameOf))].filter(name => !removed.includes(name));
}

/** The sentences with which iOS asks, by their keys. */
export function usageTexts(infoPlist: string): Map<string, string> {
  const entries = infoPlist.matchAll(/<key>(\w+UsageDescription)<\/key>\s*<string>(.*?)</g);
  return new Map([...entries].map(([, key = '', text = '']) => [key, text]));
}
