/** What the user prefers on this device. Signing out leaves it as it is. */

import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { clamp } from '../clamp';
import { jsonStorage } from './keyValue';

export type ThemeMode = 'light' | 'dark' | 'system';

interface Settings {
  themeMode: ThemeMode;
  /** Off silences every notification sound. */
  soundEnabled: boolean;
  /** Names of notification sounds; "none" is silent. */
  notificationSound: string;
  mentionSound: string;
  /** For messages of friends with a star. */
  specialSound: string;
  autoDownloadMedia: boolean;
  autoDownloadMaxSizeMB: number;
}

interface SettingsStore extends Settings {
  setThemeMode(mode: ThemeMode): void;
  setSoundEnabled(on: boolean): void;
  setNotificationSound(sound: string): void;
  setMentionSound(sound: string): void;
  setSpecialSound(sound: string): void;
  setAutoDownloadMedia(on: boolean): void;
  /** Takes whole megabytes from 1 to 200; anything else is brought there. */
  setAutoDownloadMaxSizeMB(megabytes: number): void;
}

export const useSettingsStore = create<SettingsStore>()(
  persist(
    set => ({
      themeMode: 'light',
      soundEnabled: true,
      notificationSound: 'cute',
      mentionSound: 'crisp',
      specialSound: 'anime',
      autoDownloadMedia: true,
      autoDownloadMaxSizeMB: 20,

      setThemeMode: themeMode => set({ themeMode }),
      setSoundEnabled: soundEnabled => set({ soundEnabled }),
      setNotificationSound: notificationSound => set({ notificationSound }),
      setMentionSound: mentionSound => set({ mentionSound }),
      setSpecialSound: specialSound => set({ specialSound }),
      setAutoDownloadMedia: autoDownloadMedia => set({ autoDownloadMedia }),
      setAutoDownloadMaxSizeMB: megabytes =>
        set({ autoDownloadMaxSizeMB: clamp(Math.round(megabytes), 1, 200) }),
    }),
    // Functions have no place in JSON, so the fields alone are stored.
    { name: 'app-settings', storage: jsonStorage },
  ),
);
