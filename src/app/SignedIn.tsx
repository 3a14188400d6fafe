/** The app of somebody who is signed in: every screen, what floats above them, what runs behind. */

import { QueryClientProvider } from '@tanstack/react-query';
import { useEffect } from 'react';
import { AssistantLayer } from '../assistant/AssistantLayer';
import { subscribeNavigationState } from '../core/navigation/navigation';
import { queryClient } from '../core/query/queryClient';
import { dismissForegroundMessageBannerForCurrentRoute } from '../im/messages/banner';
import { NsfwGateHost } from '../media/moderation/NsfwGateHost';
import { AppNavigator } from './AppNavigator';
import { runInBackground } from './background';
import { ForegroundMessageBanner } from './notices/ForegroundMessageBanner';
import { routes } from './routes';
import { stackScreens } from './screens/stackScreens';
import { startUp } from './startUp';

const screens = stackScreens(routes);

export function SignedIn() {
  useEffect(() => runInBackground(startUp()), []);
  useEffect(() => subscribeNavigationState(dismissForegroundMessageBannerForCurrentRoute), []);
  return (
    <QueryClientProvider client={queryClient}>
      <AppNavigator screens={screens} missing="暂不支持打开该页面">
        <AssistantLayer />
        <ForegroundMessageBanner />
      </AppNavigator>
      <NsfwGateHost />
    </QueryClientProvider>
  );
}
