import { type Routes, texts } from '../../core/navigation/routes';

interface Params {
  VeyDocumentPreview: { fileUrl: string; fileName?: string };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const documentViewerRoutes: Routes<keyof Params> = {
  VeyDocumentPreview: {
    read: texts(['fileUrl'], ['fileName']),
    load: async () => (await import('./VeyDocumentPreviewScreen')).VeyDocumentPreviewScreen,
  },
};
