/** The app before sign-in. All that it imports is the first load: kit parts come by their files. */
import { useEffect } from 'react';
import { pushService } from '../core/device/push';
import { signinRoutes } from '../signin/routes';
import { AppNavigator } from './AppNavigator';
import { openRoutes } from './openRoutes';
import { stackScreens } from './screens/stackScreens';

const screens = stackScreens({ ...signinRoutes, ...openRoutes });

export function SignedOut() {
  useEffect(() => pushService.setBadge(0), []);
  return <AppNavigator screens={screens} missing="请先登录" />;
}
