/** Ties the call to its screen: neither is left behind without the other. */
import {
  type NavigationAction,
  StackActions,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';
import { Keyboard } from 'react-native';
import type { ScreenProps } from '../core/navigation/routes';
import { showToast } from '../ui';
import { hangup, resetCall, startCall, useCallStore } from './callService';

const END_IS_SHOWN = 2000;

export function useCallScreen({ remoteUserId, ...wanted }: ScreenProps<'CallScreen'>): void {
  const navigation = useNavigation();
  const { key } = useRoute();
  const hasEnded = useCallStore(({ callState }) => callState === 'ended');
  const hasClosed = useRef(false);
  const postponed = useRef<NavigationAction>(undefined);

  const close = useEffectEvent(() => {
    hasClosed.current = true;
    // This screen, also when another has opened above it.
    navigation.dispatch({ ...StackActions.pop(), source: key, target: navigation.getState()?.key });
    resetCall();
    if (postponed.current) navigation.dispatch(postponed.current);
  });

  const open = useEffectEvent((calleeId: string | undefined) => {
    Keyboard.dismiss();
    if (calleeId && !startCall({ ...wanted, remoteUserId: calleeId })) showToast('正在通话中');
    if (useCallStore.getState().callState !== 'idle') return;
    showToast('通话已结束');
    close();
  });

  useEffect(() => open(remoteUserId), [remoteUserId]);

  // A screen below that has saved and goes back would remove this one instead, and hang up.
  useEffect(
    () =>
      navigation.addListener('beforeRemove', event => {
        if (hasClosed.current) return;
        event.preventDefault();
        postponed.current = event.data.action;
      }),
    [navigation],
  );

  useEffect(() => {
    if (!hasEnded) return;
    const timer = setTimeout(close, END_IS_SHOWN);
    return () => clearTimeout(timer);
  }, [hasEnded]);

  useEffect(
    () => () => {
      // A call that rings while this screen fades out has a new one.
      if (!hasClosed.current) hangup();
    },
    [],
  );
}
