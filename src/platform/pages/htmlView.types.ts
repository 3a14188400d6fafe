import type { Ref } from 'react';

export interface HtmlViewHandle {
  /** Arrives as a "message" event, which a page catches on its window in the capturing phase. */
  post(text: string): void;
}

/** Shows a page that is given as text. It reaches nothing of the app's, and leads nowhere else. */
export interface HtmlViewProps {
  ref?: Ref<HtmlViewHandle>;
  /** For screen readers. */
  title: string;
  html: string;
  /**
   * Only a page that is listened to may run scripts. It posts through `ReactNativeWebView` where
   * that exists, else to its parent.
   */
  onMessage?(text: string): void;
  /** A link was pressed in a page without scripts. */
  onLink?(address: string): void;
}
