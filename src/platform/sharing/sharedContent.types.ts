import type { Unsubscribe } from '../unsubscribe';

/** What another app handed over at one time. */
export interface Share {
  things: SharedThing[];
  /** Unknown in a browser. */
  source?: ShareSource;
}

export type SharedThing =
  | { text: string }
  | {
      /** As the other app says them. */
      name: string;
      mimeType: string;
      size: number;
      /** To a path of `files`. Rejects when the file is gone or can't be read. */
      saveAs(path: string): Promise<void>;
    };

export interface ShareSource {
  platform: 'android' | 'ios';
  entry: 'share_intent' | 'share_extension';
  appId?: string;
  appName?: string;
  referrer?: string;
}

/** The files can be saved until the listener's promise has settled. */
export type OnShared = (listener: (share: Share) => Promise<void>) => Unsubscribe;
