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
  /** Serves map tiles and static maps. */
  mapUrl: string;
  amapJsKey: string;
  amapBaseUrl: string;
  voiceWsUrl: string;
}
