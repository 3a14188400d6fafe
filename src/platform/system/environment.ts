/** Build settings of a phone (EXPO_PUBLIC_…). With nothing set, a build talks to production. */
import type { EnvironmentSettings } from './environment.types';
import { readLocalService } from './localService';

const env = (process.env.EXPO_PUBLIC_ENV ?? 'prod') as EnvironmentSettings['env'];
const host = process.env.EXPO_PUBLIC_HOST ?? 'im.chengyu.example';
const saasHost = process.env.EXPO_PUBLIC_SAAS_HOST ?? 'saas.chengyu.example';
const approvalHost = process.env.EXPO_PUBLIC_APPROVAL_HOST ?? 'approval.chengyu.example';
const shareHost = process.env.EXPO_PUBLIC_SHARE_HOST ?? 'share.chengyu.example';

/** Development servers speak plain HTTP on ports of their own. */
const address = (name: string, developmentPort: number) =>
  env === 'dev' ? `http://${name}:${developmentPort}` : `https://${name}`;

const deployed: EnvironmentSettings = {
  env,
  baseURL: address(host, 8085),
  flowableUrl: `${address(saasHost, 7499)}/flowable`,
  approvalUrl: address(approvalHost, 8080),
  previewUrl: `https://${host}/preview/onlinePreview`,
  tcpHost: host,
  tcpPort: { dev: 8901, test: 8902, prod: 8903 }[env],
  tcpTls: process.env.EXPO_PUBLIC_TCP_TLS === 'true',
  tcpCheckCertificate: env !== 'dev',
  shareWebUrl: address(shareHost, 1032),
  aboutUrl: `https://${host}/`,
  pushAppKey: process.env.EXPO_PUBLIC_PUSH_APP_KEY ?? '',
  mapUrl: process.env.EXPO_PUBLIC_MAP_URL ?? `${address(host, 8085)}/map`,
  amapJsKey: process.env.EXPO_PUBLIC_AMAP_JS_KEY ?? '',
  amapBaseUrl: process.env.EXPO_PUBLIC_AMAP_BASE_URL ?? '',
  voiceWsUrl: `wss://${host}/voice/ws`,
};

/** Set, it stands for every address above. */
const localService = process.env.EXPO_PUBLIC_LOCAL_SERVICE;

export const environment = localService ? readLocalService(localService) : deployed;
