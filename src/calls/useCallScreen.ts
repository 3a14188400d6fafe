/** Ties the call to its screen: neither is left behind without the other. */
import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';
import { Keyboard } from 'react-native';
import type { ScreenProps } from '../core/navigation/routes';
import { showToast } from '../ui';
import { hangup, resetCall, startCall, useCallStore } from './callService';

const END_IS_SHOWN = 2000;

export function useCallScreen({ remoteUserId, ...wanted }: ScreenProps<'CallScreen'>): void {
  const navigation = useNavigation();
  const hasEnded = useCallStore(({ callState }) => callState === 'ended');
  const hasClosed = useRef(false);

  const close = useEffectEvent(() => {
    hasClosed.current = true;
    navigation.goBack();
    resetCall();
  });

  const open = useEffectEvent((calleeId: string | undefined) => {
    Keyboard.dismiss();
    if (calleeId && !startCall({ ...wanted, remoteUserId: calleeId })) showToast('正在通话中');
    if (useCallStore.getState().callState !== 'idle') return;
    showToast('通话已结束');
    close();
  });

  useEffect(() => open(remoteUserId), [remoteUserId]);

  // The back key before there is a layer that hears it: a stray press must not turn somebody away.
  useEffect(
    () =>
      navigation.addListener('beforeRemove', event => {
        if (!hasClosed.current) event.preventDefault();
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
