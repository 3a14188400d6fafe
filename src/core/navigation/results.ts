/** What a picker or a form leaves behind in the screen that opened it. */
import { CommonActions, StackActions, useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import type { RouteName, ScreenProps } from './routes';

/**
 * For a picker, whose result travels as a parameter: closes it and adds the result to those of the
 * opener, if that is still there.
 */
export function useHandBack<Name extends RouteName>(opener: Name) {
  const navigation = useNavigation();
  return (result: Partial<ScreenProps<Name>>) => {
    const isThere = navigation.getState()?.routes.some(({ name }) => name === opener);
    if (isThere) navigation.dispatch(StackActions.popTo(opener, result, { merge: true }));
    else navigation.goBack();
  };
}

/** For a form: closes it, and with it the detail that opened it, when that has nothing to show any more. */
export function useLeave(opener: RouteName) {
  const navigation = useNavigation();
  const { key } = useRoute();
  return (isOpenerDone: boolean) => {
    const routes = navigation.getState()?.routes ?? [];
    const below = routes[routes.findIndex(route => route.key === key) - 1];
    navigation.dispatch(StackActions.pop(isOpenerDone && below?.name === opener ? 2 : 1));
  };
}

/** For the opener: takes the parameter once and clears it. */
export function useHandedBack<Value>(
  parameter: string,
  value: Value | undefined,
  take: (value: Value) => void,
): void {
  const navigation = useNavigation();
  const takeOnce = useEffectEvent((given: Value) => {
    navigation.dispatch(CommonActions.setParams({ [parameter]: undefined }));
    take(given);
  });
  useEffect(() => {
    if (value !== undefined) takeOnce(value);
  }, [value]);
}
