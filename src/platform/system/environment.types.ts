/** Addresses and keys of one deployment environment. */
export interface EnvironmentSettings {
  env: 'dev' | 'test' | 'prod';
  baseURL: string;
  flowableUrl: string;
  approvalUrl: string;
  /** Further servers whose pages may be told who the person is. */
  otherOwnPages?: readonly string[];
  previewUrl: string;
  tcpHost: string;
  tcpPort: number;
  tcpTls: boolean;
  tcpCheckCertificate: boolean;
  shareWebUrl: string;
  aboutUrl: string;
  pushAppKey: string;
  /** Serves map tiles and static maps. */
  mapUrl: string;
  amapJsKey: string;
  amapBaseUrl: string;
  voiceWsUrl: string;
  /** For browsers only, in place of what they can't tell when somebody clocks. */
  simulatedWifi?: { ssid: string; bssid: string };
  simulatedPosition?: { latitude: number; longitude: number };
}
