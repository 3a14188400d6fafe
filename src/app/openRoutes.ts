/** The screens that open for anybody, signed in or not. These lists are part of the first load. */
import { browserRoutes } from '../media/browser/routes';

export const openRoutes = {
  ...browserRoutes,
};
