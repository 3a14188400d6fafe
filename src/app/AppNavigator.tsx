/** The one navigation tree: a stack of all routes, which of them exist, and what lives above them. */
import {
  DefaultTheme,
  NavigationContainer,
  type NavigationContainerRef,
  type Theme,
} from '@react-navigation/native';
import {
  createNativeStackNavigator,
  type NativeStackHeaderProps,
} from '@react-navigation/native-stack';
import { useEffect, useMemo, useRef, useState } from 'react';
import {
  notifyNavigationReady,
  notifyNavigationStateChanged,
  setNavigationRef,
} from '../core/navigation';
import type { RouteParams } from '../core/routes';
import { dismissForegroundMessageBannerForCurrentRoute } from '../im/banner';
import { onBackPress } from '../platform/backButton';
import { useAuthStore } from '../session/authStore';
import { type AppTheme, IconButton, ScreenHeader, Toast, useAppTheme } from '../ui';
import { ForegroundMessageBanner } from './ForegroundMessageBanner';
import { whenIdle } from './idle';
import { preloadRoutes, routes } from './routes';
import { useNotifications } from './useNotifications';

const Stack = createNativeStackNavigator<RouteParams>();

export function AppNavigator() {
  const theme = useAppTheme();
  const group = useAuthStore(state => (state.isAuthenticated ? 'signedIn' : 'signedOut'));
  const [isMissing, setIsMissing] = useState(false);
  const container = useRef<NavigationContainerRef<ReactNavigation.RootParamList>>(null);

  useEffect(() => whenIdle(() => preloadRoutes(group)), [group]);
  useEffect(
    () =>
      onBackPress(() => {
        const canGoBack = container.current?.canGoBack() ?? false;
        if (canGoBack) container.current?.goBack();
        return canGoBack;
      }),
    [],
  );

  return (
    <NavigationContainer
      ref={ref => {
        container.current = ref;
        setNavigationRef(ref);
      }}
      theme={useMemo(() => navigationTheme(theme), [theme])}
      documentTitle={{ enabled: false }}
      // A page, a push or a message may name a screen that this app does not have.
      onUnhandledAction={() => setIsMissing(true)}
      onReady={notifyNavigationReady}
      onStateChange={() => {
        dismissForegroundMessageBannerForCurrentRoute();
        notifyNavigationStateChanged();
      }}
    >
      <PushInitializer />
      <Stack.Navigator
        screenOptions={{
          header: StackHeader,
          contentStyle: { backgroundColor: theme.colors.background.canvas },
        }}
      >
        {routes
          .filter(route => !route.for || route.for === group)
          .map(route => (
            <Stack.Screen
              key={route.name}
              name={route.name}
              component={route.screen}
              // What was open for one person is closed when another signs in or out.
              navigationKey={group}
              options={({ route: { params } }) => ({
                headerShown: route.title !== undefined,
                title: typeof route.title === 'function' ? route.title(params) : route.title,
                ...route.options,
              })}
            />
          ))}
      </Stack.Navigator>
      <ForegroundMessageBanner />
      <Toast visible={isMissing} message="暂不支持打开该页面" onHide={() => setIsMissing(false)} />
    </NavigationContainer>
  );
}

/** Lives as long as the navigator, whoever is signed in. */
function PushInitializer() {
  useNotifications();
  return null;
}

function StackHeader({ navigation, options, back }: NativeStackHeaderProps) {
  return (
    <ScreenHeader
      title={options.title ?? ''}
      left={
        back && (
          <IconButton
            icon="arrow-left"
            accessibilityLabel="返回"
            onPress={() => navigation.goBack()}
          />
        )
      }
      right={options.headerRight?.({ canGoBack: Boolean(back) })}
    />
  );
}

const navigationTheme = ({ name, colors }: AppTheme): Theme => ({
  ...DefaultTheme,
  dark: name === 'dark',
  colors: {
    ...DefaultTheme.colors,
    background: colors.background.canvas,
    border: colors.border.default,
    card: colors.surface.primary,
    primary: colors.action.accent,
    text: colors.text.primary,
  },
});
