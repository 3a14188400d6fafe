/** Cloud documents: spaces, folders, documents and files, and the links that share them. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { addContentRoutes } from './contentRoutes';
import { addFileRoutes } from './fileRoutes';
import { addListRoutes } from './listRoutes';
import { addNodeRoutes } from './nodeRoutes';
import { seedCloud } from './seed';
import { addSharePage } from './sharePage';
import { addShareRoutes } from './shares';
import { addSpaceRoutes } from './spaceRoutes';

export const cloud = (context: Context): Feature => ({
  api(api) {
    addSpaceRoutes(api, context);
    addListRoutes(api, context);
    addNodeRoutes(api, context);
    addContentRoutes(api, context);
    addFileRoutes(api, context);
    addShareRoutes(api, context);
  },
  pages: site => addSharePage(site, context),
  seed(seed) {
    if (seed.hasHistory) seedCloud(context, seed);
  },
});
