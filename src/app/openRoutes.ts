/** The screens that open for anybody, signed in or not. These lists are part of the first load. */

import { documentViewerRoutes } from '../cloud/viewer/routes';
import { browserRoutes } from '../media/browser/routes';
import { filePreviewRoutes } from '../media/filePreview/routes';

export const openRoutes = {
  ...browserRoutes,
  ...filePreviewRoutes,
  ...documentViewerRoutes,
};
