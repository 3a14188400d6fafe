/** Every screen of somebody who is signed in, from the features' own lists. */

import { accountRoutes } from '../account/routes';
import { assistantRoutes } from '../assistant/routes';
import { attendanceRoutes } from '../attendance/routes';
import { callsRoutes } from '../calls/routes';
import { developerRoutes } from '../chat/developer/routes';
import { chatRoutes } from '../chat/routes';
import { circleRoutes } from '../circle/routes';
import { cloudRoutes } from '../cloud/routes';
import { companyRoutes } from '../company/routes';
import { contactsRoutes } from '../contacts/routes';
import type { RouteName, Routes } from '../core/navigation/routes';
import { enterpriseRoutes } from '../enterprise/routes';
import { favoritesRoutes } from '../favorites/routes';
import { groupsRoutes } from '../groups/routes';
import { locationRoutes } from '../media/location/routes';
import { migrationRoutes } from '../migration/routes';
import { personasRoutes } from '../personas/routes';
import { schedulesRoutes } from '../schedules/routes';
import { searchRoutes } from '../search/routes';
import type { signinRoutes } from '../signin/routes';
import { tasksRoutes } from '../tasks/routes';
import { openRoutes } from './openRoutes';
import { MainTabs } from './tabs/MainTabs';

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      MainTabs: undefined;
    }
  }
}

/** The type sees to it that no list is forgotten. */
export const routes: Routes<Exclude<RouteName, keyof typeof signinRoutes>> = {
  // Each tab follows the clock by itself, and the one in front stays there.
  MainTabs: { isKept: true, load: async () => MainTabs },
  ...accountRoutes,
  ...assistantRoutes,
  ...callsRoutes,
  ...attendanceRoutes,
  ...chatRoutes,
  ...cloudRoutes,
  ...circleRoutes,
  ...companyRoutes,
  ...contactsRoutes,
  ...favoritesRoutes,
  ...enterpriseRoutes,
  ...groupsRoutes,
  ...searchRoutes,
  ...locationRoutes,
  ...personasRoutes,
  ...schedulesRoutes,
  ...tasksRoutes,
  ...migrationRoutes,
  ...developerRoutes,
  ...openRoutes,
};
