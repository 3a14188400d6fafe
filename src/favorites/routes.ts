import type { Routes } from '../core/navigation/routes';

interface Params {
  Favorite: undefined;
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const favoritesRoutes: Routes<keyof Params> = {
  Favorite: { load: async () => (await import('./FavoriteScreen')).FavoriteScreen },
};
