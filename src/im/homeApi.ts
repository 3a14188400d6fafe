/** What the server puts on the app's screens: banners, and entries of the workbench. */
import { queryOptions } from '@tanstack/react-query';
import { http } from '../auth/http/http';
import { asList, asTexts } from '../core/read';

export interface BannerItem {
  id: string;
  image: string;
  /** A jump target's text, see core/navigation/jumpTargets.ts. */
  url: string;
}

export interface NavigationItem extends BannerItem {
  title: string;
}

/** The number by which the server knows each half of the workbench. */
export const MOBILE_NAVIGATION_SCENE = { personal: 0, enterprise: 1 };

export const homeApi = {
  getBanner: async (scene: number): Promise<BannerItem[]> =>
    asList(await http.get('/home/getBanner', { params: { scene } })).map(item =>
      asTexts(item, 'id', 'image', 'url'),
    ),

  getNavigation: async (scene: number): Promise<NavigationItem[]> =>
    asList(await http.get('/home/getNavigation', { params: { scene } })).map(item =>
      asTexts(item, 'id', 'title', 'image', 'url'),
    ),

  getHomeInfo: () => http.get('/home/getHomeInfo'),

  getStoreInfo: (storeId: string) => http.get('/home/getStoreInfo', { params: { storeId } }),
};

export const bannerQuery = (scene: number) =>
  queryOptions({
    queryKey: ['banner', scene],
    queryFn: () => homeApi.getBanner(scene),
    // The app's start asks for them, often long before anybody opens their place.
    gcTime: Number.POSITIVE_INFINITY,
  });

export const navigationQuery = (scene: number) =>
  queryOptions({ queryKey: ['navigation', scene], queryFn: () => homeApi.getNavigation(scene) });
