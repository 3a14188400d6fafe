/** A stack of routes, which of them youth mode bars, and what lives above them. */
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
import { type ReactNode, useCallback, useEffect, useMemo, useRef } from 'react';
import { View } from 'react-native';
import { useYouthModeStore, youthModeRefusal } from '../core/device/youthMode';
import {
  notifyNavigationReady,
  notifyNavigationStateChanged,
  setNavigationRef,
} from '../core/navigation/navigation';
import type { RouteParams } from '../core/navigation/routes';
import { asFields, asText } from '../core/read';
import { showAlert } from '../platform/dialogs/alert';
import { rememberFocus } from '../platform/input/focus';
import { ignoreSecondClick } from '../platform/input/secondClick';
import { onBackPress } from '../platform/screen/backButton';
import { showToast } from '../ui/overlays/showToast';
import { type AppTheme, useAppTheme } from '../ui/theme/theme';
import { preloadWhenIdle } from './idle';
import { leavesOnlyItself } from './screens/leaving';
import { OnThisClock } from './screens/OnThisClock';
import { StackHeader } from './screens/StandIn';
import type { StackScreen } from './screens/stackScreens';

const Stack = createNativeStackNavigator<RouteParams>();

interface AppNavigatorProps {
  screens: readonly StackScreen[];
  /** What is said when a screen is asked for that is not among them. */
  missing: string;
  /** Drawn above every screen. */
  children?: ReactNode;
}

export function AppNavigator({ screens, missing, children }: AppNavigatorProps) {
  const theme = useAppTheme();
  const isYouthMode = useYouthModeStore(state => state.enabled);
  const container = useRef<NavigationContainerRef<ReactNavigation.RootParamList>>(null);

  useEffect(() => preloadWhenIdle(screens.filter(({ isMainRoad }) => isMainRoad)), [screens]);
  useEffect(
    () =>
      onBackPress(() => {
        const canGoBack = container.current?.canGoBack() ?? false;
        if (canGoBack) container.current?.goBack();
        return canGoBack;
      }),
    [],
  );

  const kept: string[] = screens.flatMap(({ name, isKept }) => (isKept ? name : []));

  /** A page, a push or a message may name a screen that is not there for this person. */
  const refuse = ({ payload }: NavigationAction) => {
    const name = asText(asFields(payload).name);
    // A step back with nowhere to go asks for no screen.
    if (!name) return;
    const reason = isYouthMode && youthModeRefusal(name);
    if (reason) showAlert('提示', reason);
    else showToast(missing);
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
      onStateChange={notifyNavigationStateChanged}
    >
      <Stack.Navigator
        UNSTABLE_router={leavesOnlyItself}
        screenLayout={({ route, children }) => (
          <FocusKeeper isKept={kept.includes(route.name)}>{children}</FocusKeeper>
        )}
        screenOptions={{
          header,
          contentStyle: { backgroundColor: theme.colors.background.canvas },
        }}
      >
        {screens
          .filter(({ name }) => !isYouthMode || !youthModeRefusal(name))
          .map(({ name, component, options }) => (
            <Stack.Screen key={name} name={name} component={component} options={options} />
          ))}
      </Stack.Navigator>
      {children}
    </NavigationContainer>
  );
}

/** A screen that shows again has the keyboard's focus where it was. */
function FocusKeeper({ isKept, children }: { isKept: boolean; children: ReactNode }) {
  const returnFocus = useRef<() => void>(undefined);
  useFocusEffect(useCallback(() => returnFocus.current?.(), []));
  // Only for one that opens: whoever clicks quickly on the way back goes back several.
  useEffect(ignoreSecondClick, []);
  return (
    <View
      style={{ flex: 1 }}
      onFocus={() => {
        returnFocus.current = rememberFocus();
      }}
    >
      {/* Somebody may have begun to write there. */}
      <OnThisClock isKept={() => isKept || returnFocus.current !== undefined}>
        {children}
      </OnThisClock>
    </View>
  );
}

const header = ({ navigation, options, back }: NativeStackHeaderProps) => (
  <StackHeader title={options.title ?? ''} goBack={back && navigation.goBack} />
);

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
