import type { Routes } from '../core/navigation/routes';

interface Params {
  Migration: undefined;
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const migrationRoutes: Routes<keyof Params> = {
  Migration: {
    title: '聊天记录迁移',
    isKept: true,
    load: async () => (await import('./screen/MigrationScreen')).MigrationScreen,
  },
};
