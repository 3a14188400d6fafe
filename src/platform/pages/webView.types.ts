import type { Ref } from 'react';

export interface WebViewHandle {
  /** One step in the page's own history. */
  goBack(): void;
  /**
   * Ends the full screen of a video. True when Android's back key has done enough by that; elsewhere the
   * system lets the person leave it.
   */
  leaveFullScreen(): boolean;
  reload(): void;
}

export interface WebViewStep {
  url: string;
  canGoBack: boolean;
}

/** Shows one web page; what the person opens from there shows in its place. */
export interface WebViewProps {
  ref?: Ref<WebViewHandle>;
  url: string;
  /** Sent with the request for `url` itself. A browser can't. */
  headers?: Record<string, string>;
  /**
   * Runs in each document before its content, and again once it has loaded, since a phone may be
   * late with the first. A browser runs it once, and only for pages of the app's own address.
   */
  script?: string;
  /**
   * The page may ask for the position. Android would then give it to every page, unasked; an iPhone
   * and a browser ask the person.
   */
  mayLocate?: boolean;
  /** For a server that draws documents: it is asked as a computer would, and its media just play. */
  isDocumentViewer?: boolean;
  /**
   * Asked before the page goes to an address of any scheme: false keeps it where it is. A browser
   * asks only on pages of the app's own address.
   */
  onRequest?(url: string): boolean;
  onLoad(): void;
  onError(): void;
  /** After each step, also within a document. */
  onNavigate(step: WebViewStep): void;
  /** What the page posts to the app. */
  onMessage?(text: string): void;
}
