/** A picker's result travels as a parameter of the screen that opened it. */
import { CommonActions, StackActions, useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import type { RouteName, ScreenProps } from './routes';

/** For the picker: closes it and adds the result to the opener's parameters, if that is still there. */
export function useHandBack<Name extends RouteName>(opener: Name) {
  const navigation = useNavigation();
  return (result: Partial<ScreenProps<Name>>) => {
    const isThere = navigation.getState()?.routes.some(({ name }) => name === opener);
    if (isThere) navigation.dispatch(StackActions.popTo(opener, result, { merge: true }));
    else navigation.goBack();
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
