import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { onDismiss } from '../../platform/screen/backButton';

/** The back key and Escape end a mode or close a panel, before anything else of their screen. */
export function useDismiss(isOpen: boolean, onClose: () => void): void {
  const close = useEffectEvent(onClose);
  // Under another screen, the keys are that one's.
  const takesKeys = useIsFocused() && isOpen;
  useEffect(() => (takesKeys ? onDismiss(() => close()) : undefined), [takesKeys]);
}
