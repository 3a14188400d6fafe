/** The app's settings: addresses and keys of the environment it runs in, and fixed numbers. */
import { environment } from '../platform/system/environment';

export const APP_CONFIG = {
  env: environment.env,
  /** Tells the server which client signs in. */
  channelId: 1,
  tcp: {
    tls: environment.tcpTls,
    tlsCheckValidity: environment.tcpCheckCertificate,
    heartbeatInterval: 15_000,
    ackTimeout: 10_000,
    maxRetries: 3,
    reconnectMaxAttempts: 10,
  },
  /** Moderation of pictures on the device: a picture is refused from this score on. */
  features: { nsfwGate: true, nsfwThreshold: 0.8 },
  push: { appKey: environment.pushAppKey, channel: 'dev', production: true },
  map: {
    url: environment.mapUrl,
    staticMapKey: '',
    staticMapProvider: 'amap' as 'amap' | 'google',
    staticMapZoom: 15,
    amapJsKey: environment.amapJsKey,
    amapSecurityCode: '',
    amapBaseUrl: environment.amapBaseUrl,
  },
  voice: {
    tts: { timeout: 30_000 },
    stt: { timeout: 10_000 },
    voiceChat: { timeout: 90_000 },
    fullDuplex: { wsUrl: environment.voiceWsUrl },
    call: {
      ringTimeoutMs: 60_000,
      /** STUN or TURN servers, which video calls need beyond one network. */
      iceServers: [] as { urls: string }[],
    },
  },
  /** Ids of the two agreements that the sign-in screen shows. */
  articles: { serviceAgreement: 6, privacyAgreement: 1 },
};

/** What it takes to reach the servers, in one flat record. */
export function getCurrentConfig() {
  const { baseURL, flowableUrl, approvalUrl, previewUrl, shareWebUrl, tcpHost, tcpPort } =
    environment;
  return {
    baseURL,
    /** The main REST server. */
    apiUrl: `${baseURL}/api`,
    /** The SaaS back end. */
    flowableUrl,
    approvalUrl,
    otherOwnPages: environment.otherOwnPages ?? [],
    previewUrl,
    shareWebUrl,
    /** Stands in a card that names no picture. */
    defaultPictureUrl: `${baseURL}/resources/avatar/avatar10.png`,
    tcpHost,
    tcpPort,
    ...APP_CONFIG.tcp,
    channelId: APP_CONFIG.channelId,
  };
}
