/** Turns what the features say of their routes into what the navigator needs. */
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { useMemo } from 'react';
import { View } from 'react-native';
import { useAuthStore } from '../../auth/authStore';
import type { Route, RouteName, Routes } from '../../core/navigation/routes';
import { asFields } from '../../core/read';
import { lazyScreen } from '../../ui/screens/lazyScreen';
import type { Page } from '../../ui/screens/ScreenBoundary';
import { Empty } from '../../ui/states/Empty';
import { StandIn } from './StandIn';

export type StackScreen = ReturnType<typeof stackScreen>;

/** The first is where the stack opens. */
export const stackScreens = (routes: Partial<Routes<RouteName>>): StackScreen[] =>
  (Object.entries(routes) as [RouteName, Route<object>][]).map(([name, route]) =>
    stackScreen(name, route),
  );

interface Opened {
  route: { params?: object };
}

const UnderHeader: Page = ({ children }) => <View style={{ flex: 1 }}>{children}</View>;

function stackScreen(name: RouteName, route: Route<object>) {
  const {
    title,
    read = () => ({}),
    load,
    isMainRoad,
    isOfCompany,
    isKept,
    ...presentation
  } = route;
  const Page = title === undefined ? StandIn : UnderHeader;
  const Lazy = lazyScreen(load, Page);

  // biome-ignore lint/correctness/noComponentHookFactories: one for each route, made at the start
  function RouteScreen({ route: { params } }: Opened) {
    const checked = useMemo(() => read(asFields(params)), [params]);
    const company = useAuthStore(({ workspace }) => (isOfCompany ? workspace.tenantId : null));
    if (checked) return <Lazy key={company} {...checked} />;
    return (
      <Page>
        <Empty title="内容不存在" />
      </Page>
    );
  }

  function options({ route: { params } }: Opened): NativeStackNavigationOptions {
    const shared = { ...presentation, headerShown: title !== undefined };
    if (route.presentation === 'transparentModal') {
      return { ...shared, contentStyle: { backgroundColor: 'transparent' } };
    }
    if (typeof title !== 'function') return { ...shared, title };
    const checked = read(asFields(params));
    return { ...shared, title: checked ? title(checked) : '' };
  }

  return { name, component: RouteScreen, options, isMainRoad, isKept, preload: Lazy.preload };
}
