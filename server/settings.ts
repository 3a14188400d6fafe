import type { EnvironmentSettings } from '../src/platform/system/environment.types';

/** What a phone needs to know of this service, seen from the address under which it was called. */
export function settingsFor(
  host: string,
  imPort: number,
  overrides: Partial<EnvironmentSettings>,
): EnvironmentSettings {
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
    pushAppKey: 'local',
    amapJsKey: '',
    amapBaseUrl: '',
    voiceWsUrl: `ws://${host}/voice/ws`,
    ...overrides,
  };
}
