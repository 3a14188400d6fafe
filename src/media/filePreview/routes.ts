import type { Routes } from '../../core/navigation/routes';
import { asText } from '../../core/read';
import { isHttpUrl } from '../../core/webAddress';

interface Params {
  FilePreview: { previewUrl: string; fileName?: string; fileUrl?: string };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const filePreviewRoutes: Routes<keyof Params> = {
  FilePreview: {
    read(given) {
      // Both are handed to the system, which would open any scheme.
      const [previewUrl, fileUrl] = [given.previewUrl, given.fileUrl]
        .map(asText)
        .map(address => (address && isHttpUrl(address) ? address : undefined));
      return previewUrl ? { previewUrl, fileUrl, fileName: asText(given.fileName) } : null;
    },
    load: async () => (await import('./FilePreviewScreen')).FilePreviewScreen,
  },
};
