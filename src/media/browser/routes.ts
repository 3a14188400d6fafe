import { type Routes, texts } from '../../core/navigation/routes';

interface Params {
  /** With both a token and a tenant, pages of the address's own origin are told them. */
  WebView: { url: string; title?: string; saasToken?: string; tenantId?: string };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const browserRoutes: Routes<keyof Params> = {
  WebView: {
    isKept: true,
    read: texts(['url'], ['title', 'saasToken', 'tenantId']),
    load: async () => (await import('./WebViewScreen')).WebViewScreen,
  },
};
