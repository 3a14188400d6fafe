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
