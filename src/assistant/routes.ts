import type { Routes } from '../core/navigation/routes';
import { asNumber, asTexts } from '../core/read';
import { isHttpUrl } from '../core/webAddress';

interface Params {
  AgentDeviceList: undefined;
  /** A computer, and a ticket for it. */
  AgentRemote: { deviceId: string; url: string; sessionExpiresAt: number };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const assistantRoutes: Routes<keyof Params> = {
  AgentDeviceList: {
    title: 'AI智能体',
    load: async () => (await import('./computer/AgentDeviceListScreen')).AgentDeviceListScreen,
  },
  AgentRemote: {
    isKept: true,
    read(given) {
      const { deviceId, url } = asTexts(given, 'deviceId', 'url');
      const sessionExpiresAt = asNumber(given.sessionExpiresAt) ?? 0;
      return deviceId && isHttpUrl(url) ? { deviceId, url, sessionExpiresAt } : null;
    },
    load: async () => (await import('./computer/AgentRemoteScreen')).AgentRemoteScreen,
  },
};
