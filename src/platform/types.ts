/** What the app expects of a device. The phone and the browser halves of a module export the same. */

import type { Ref } from 'react';

export type Unsubscribe = () => void;

/** Small texts by key. Any call may reject. */
export interface KeyValueStore {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  removeItem(key: string): Promise<void>;
  clear(): Promise<void>;
  getAllKeys(): Promise<string[]>;
}

/** Credentials that only this device can read, after its first unlock. */
export interface SecureStore {
  get(service: string): Promise<{ account: string; secret: string } | null>;
  set(service: string, account: string, secret: string): Promise<void>;
  delete(service: string): Promise<void>;
}

export type SqlValue = string | number | null;

export interface Queries {
  all<Row>(sql: string, args?: readonly (SqlValue | undefined)[]): Promise<Row[]>;
  first<Row>(sql: string, args?: readonly (SqlValue | undefined)[]): Promise<Row | null>;
  run(
    sql: string,
    args?: readonly (SqlValue | undefined)[],
  ): Promise<{ changes: number; lastInsertRowId: number }>;
}

/** One connection and one queue: statements run in the order issued, a transaction runs alone. */
export interface Database extends Queries {
  /**
   * Rolls back whole when the work fails. Inside, use only the handle: waiting for the database
   * itself there would wait for ever.
   */
  transaction<Result>(work: (tx: Queries) => Promise<Result>): Promise<Result>;
  close(): Promise<void>;
}

export interface TcpOptions {
  host: string;
  port: number;
  tls: boolean;
  tlsCheckValidity: boolean;
}

/** Nothing is reported after `destroy` or after `onClose`. */
export interface TcpHandlers {
  onConnect(): void;
  onData(chunk: Uint8Array): void;
  onError(error: Error): void;
  onClose(): void;
}

export interface TcpSocket {
  /** May throw on a closed socket. */
  write(bytes: Uint8Array): void;
  destroy(): void;
}

/** May throw. */
export type ConnectTcp = (options: TcpOptions, handlers: TcpHandlers) => TcpSocket;

export interface ReachabilityState {
  isConnected: boolean | null;
  isInternetReachable: boolean | null;
}

export interface Reachability {
  /** Hears the present state at once, then each change. */
  subscribe(listener: (state: ReachabilityState) => void): Unsubscribe;
}

export type ActivityState = 'active' | 'inactive' | 'background';

export interface AppActivity {
  current(): ActivityState;
  subscribe(listener: (state: ActivityState) => void): Unsubscribe;
}

/** Every asynchronous call may fail. A browser is an Android phone as far as the product differs. */
export interface Device {
  os: 'android' | 'ios';
  androidApiLevel: number;
  osVersion(): string;
  appVersion(): string;
  uniqueId(): Promise<string>;
  macAddress(): Promise<string>;
  brand(): string;
  systemName(): string;
}

export interface AlertButton {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

/** Modal, one after the other, closed only by its buttons ("确定" when none are given). */
export type ShowAlert = (title: string, message?: string, buttons?: AlertButton[]) => void;

export interface Clipboard {
  getText(): Promise<string>;
  setText(text: string): Promise<void>;
}

export type PermissionResult = 'granted' | 'denied' | 'never_ask_again';
export type PermissionName =
  | 'CAMERA'
  | 'RECORD_AUDIO'
  | 'READ_CONTACTS'
  | 'ACCESS_FINE_LOCATION'
  | 'READ_MEDIA_IMAGES'
  | 'READ_MEDIA_VIDEO'
  | 'READ_EXTERNAL_STORAGE'
  | 'WRITE_EXTERNAL_STORAGE'
  | 'POST_NOTIFICATIONS';

export interface Permissions {
  request(permission: PermissionName, rationale?: unknown): Promise<PermissionResult>;
  requestMultiple(permissions: PermissionName[]): Promise<Record<string, PermissionResult>>;
}

export interface PushNotificationEvent {
  messageID: string;
  title?: string;
  content?: string;
  extras?: Record<string, string>;
  /** "notificationArrived", else a tap. */
  notificationEventType?: string;
}

/** The push vendor's calls that the app uses. */
export interface PushSdk {
  /** Throws when it can't start. */
  init(options: { appKey: string; channel: string; production: boolean }): void;
  setBackgroundEnable(on: boolean): void;
  setChannelAndSound?(options: { channel: string; channelId: string }): void;
  requestPermission(): void;
  getRegistrationID(callback: (result: { registerID?: string }) => void): void;
  addConnectEventListener(callback: (event: { connectEnable: boolean }) => void): void;
  addNotificationListener(callback: (event: PushNotificationEvent) => void): void;
  isNotificationEnabled(callback: (enabled: boolean) => void): void;
  setBadge(options: { badge: number; appBadge: number }): void;
}

export interface SoundPlayer {
  play(onEnd: (finished: boolean) => void): void;
  stop(): void;
  reset(): void;
  release(): void;
}

export interface Sounds {
  setCategory(category: 'Ambient'): void;
  /** `file` is what `require('…mp3')` gives. */
  load(file: number | string, done: (error?: Error) => void): SoundPlayer;
}

/**
 * A path is one of the three directories and names, joined by slashes. Writing makes the directories
 * on the way and replaces the file that was there.
 */
export interface FileSystem {
  documentDirectory: string;
  cacheDirectory: string;
  temporaryDirectory: string;
  exists(path: string): Promise<boolean>;
  makeDirectory(path: string): Promise<void>;
  stat(path: string): Promise<{ size: number; modifiedAt: number; isDirectory: boolean }>;
  list(path: string): Promise<string[]>;
  readText(path: string): Promise<string>;
  writeText(path: string, text: string): Promise<void>;
  readBase64(path: string): Promise<string>;
  writeBase64(path: string, data: string): Promise<void>;
  readBytes(path: string): Promise<Uint8Array>;
  writeBytes(path: string, data: Uint8Array): Promise<void>;
  copy(from: string, to: string): Promise<void>;
  move(from: string, to: string): Promise<void>;
  /** A file, or a directory with all that is in it. Nothing happens when there is neither. */
  remove(path: string): Promise<void>;
  /** Rejects when the server refuses or the transfer breaks; then there is no file. */
  download(
    url: string,
    path: string,
    options?: {
      headers?: Record<string, string>;
      signal?: AbortSignal;
      onProgress?: (received: number, total: number) => void;
    },
  ): Promise<void>;
  freeSpace(): Promise<number>;
  /** An address for a picture, video or sound view. Call `release` when the view is gone. */
  show(path: string, mimeType?: string): Promise<{ uri: string; release(): void }>;
}

export interface KeyboardFeed {
  onShown(listener: (height: number) => void): Unsubscribe;
  onHidden(listener: () => void): Unsubscribe;
  dismiss(): void;
  /** Whether there are real keys, so that a field may take the focus and nothing gets covered. */
  hasKeys(): boolean;
  /** Enter on real keys sends; with Shift it begins a new line, and in an unfinished word it ends that. */
  isSendKey(event: { nativeEvent: { key: string } }): boolean;
}

export type ErrorHandler = (error: unknown, isFatal?: boolean) => void;

/** The process-wide handler of errors that nobody caught. */
export interface UncaughtErrors {
  getHandler(): ErrorHandler | undefined;
  setHandler(handler: ErrorHandler): void;
}

/** Addresses and keys of one deployment environment. */
export interface EnvironmentSettings {
  env: 'dev' | 'test' | 'prod';
  baseURL: string;
  flowableUrl: string;
  approvalUrl: string;
  previewUrl: string;
  tcpHost: string;
  tcpPort: number;
  tcpTls: boolean;
  tcpCheckCertificate: boolean;
  shareWebUrl: string;
  pushAppKey: string;
  amapJsKey: string;
  amapBaseUrl: string;
  voiceWsUrl: string;
}

export interface WebViewHandle {
  /** One step in the page's own history. */
  goBack(): void;
  reload(): void;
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
  onLoad(): void;
  onError(): void;
  /** After each step, also within a document. */
  onNavigate(step: { url: string; canGoBack: boolean }): void;
  /** What the page posts to the app. */
  onMessage(text: string): void;
}

/** The theme's colours for what the app doesn't draw itself. */
export interface SystemColors {
  scheme: 'light' | 'dark';
  background: string;
  surface: string;
  selected: string;
  text: string;
  'text-secondary': string;
  border: string;
  accent: string;
  danger: string;
}
