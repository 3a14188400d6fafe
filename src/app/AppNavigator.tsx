/** The one navigation tree: a stack of all routes, which of them exist, and what lives above them. */
import {
  DefaultTheme,
  type NavigationAction,
  NavigationContainer,
  type NavigationContainerRef,
  type Theme,
  useFocusEffect,
} from '@react-navigation/native';
import {
  createNativeStackNavigator,
  type NativeStackHeaderProps,
} from '@react-navigation/native-stack';
import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { useAuthStore } from '../auth/authStore';
import { useYouthModeStore, youthModeRefusal } from '../core/device/youthMode';
import {
  notifyNavigationReady,
  notifyNavigationStateChanged,
  setNavigationRef,
} from '../core/navigation/navigation';
import type { RouteParams } from '../core/navigation/routes';
import { asFields, asText } from '../core/read';
import { dismissForegroundMessageBannerForCurrentRoute } from '../im/messages/banner';
import { showAlert } from '../platform/screen/alert';
import { onBackPress } from '../platform/screen/backButton';
import { rememberFocus } from '../platform/screen/focus';
import { type AppTheme, IconButton, ScreenHeader, Toast, useAppTheme } from '../ui';
import { ForegroundMessageBanner } from './ForegroundMessageBanner';
import { whenIdle } from './idle';
import { preloadRoutes, routesFor } from './routes';
import { useNotifications } from './useNotifications';

const Stack = createNativeStackNavigator<RouteParams>();

export function AppNavigator() {
  const theme = useAppTheme();
  const group = useAuthStore(state => (state.isAuthenticated ? 'signedIn' : 'signedOut'));
  const isYouthMode = useYouthModeStore(state => state.enabled);
  const [isMissing, setIsMissing] = useState(false);
  const container = useRef<NavigationContainerRef<ReactNavigation.RootParamList>>(null);

  useNotifications();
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

  /** A page, a push or a message may name a screen that is not there for this person. */
  const refuse = ({ payload }: NavigationAction) => {
    const name = asText(asFields(payload).name);
    // A step back with nowhere to go asks for no screen.
    if (!name) return;
    const reason = isYouthMode && youthModeRefusal(name);
    if (reason) showAlert('提示', reason);
    else setIsMissing(true);
  };

  return (
    <NavigationContainer
      ref={ref => {
        container.current = ref;
        setNavigationRef(ref);
      }}
      theme={useMemo(() => navigationTheme(theme), [theme])}
      documentTitle={{ enabled: false }}
      onUnhandledAction={refuse}
      onReady={notifyNavigationReady}
      onStateChange={() => {
        dismissForegroundMessageBannerForCurrentRoute();
        notifyNavigationStateChanged();
      }}
    >
      <Stack.Navigator
        screenLayout={({ children }) => <FocusKeeper>{children}</FocusKeeper>}
        screenOptions={{
          header: StackHeader,
          contentStyle: { backgroundColor: theme.colors.background.canvas },
        }}
      >
        {routesFor(group)
          .filter(route => !isYouthMode || !youthModeRefusal(route.name))
          .map(route => (
            <Stack.Screen
              key={route.name}
              name={route.name}
              component={route.screen}
              // What was open for one person is closed when another signs in or out.
              navigationKey={group}
              options={{ headerShown: route.title !== undefined, title: route.title }}
            />
          ))}
      </Stack.Navigator>
      <ForegroundMessageBanner />
      <Toast
        visible={isMissing}
        message={group === 'signedIn' ? '暂不支持打开该页面' : '请先登录'}
        onHide={() => setIsMissing(false)}
      />
    </NavigationContainer>
  );
}

/** A screen that shows again has the keyboard's focus where it was. */
function FocusKeeper({ children }: { children: ReactNode }) {
  const returnFocus = useRef(() => {});
  useFocusEffect(useCallback(() => returnFocus.current(), []));
  return (
    <View
      style={{ flex: 1 }}
      onFocus={() => {
        returnFocus.current = rememberFocus();
      }}
    >
      {children}
    </View>
  );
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
