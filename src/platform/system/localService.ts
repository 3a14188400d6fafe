import type { EnvironmentSettings } from './environment.types';

/** Where the local service plays each server. `host` is its address with the port, "10.0.0.5:8085". */
export function localSettings(host: string, imPort: number): EnvironmentSettings {
  const baseURL = `http://${host}`;
  return {
    env: 'prod',
    baseURL,
    flowableUrl: `${baseURL}/flowable`,
    approvalUrl: baseURL,
    previewUrl: `${baseURL}/preview/onlinePreview`,
    tcpHost: new URL(baseURL).hostname,
    tcpPort: imPort,
    tcpTls: false,
    tcpCheckCertificate: true,
    shareWebUrl: baseURL,
    aboutUrl: `${baseURL}/pages/about`,
    // It pushes to browsers only.
    pushAppKey: '',
    mapUrl: `${baseURL}/map`,
    amapJsKey: '',
    amapBaseUrl: '',
    voiceWsUrl: `ws://${host}/voice/ws`,
  };
}

/** From the one build setting that `npm start` prints: "10.0.0.5:8085:8903", the last port for messages. */
export function readLocalService(setting: string): EnvironmentSettings {
  const [, host, imPort] = /^([^/]+:\d+):(\d+)$/.exec(setting) ?? [];
  if (!host) throw new Error(`"${setting}" is not address:port:port`);
  return localSettings(host, Number(imPort));
}
