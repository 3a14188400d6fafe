/** React Native's own double, which also tells when it has come and left, as on an iPhone. It takes no time. */
import { useEffectEvent, useLayoutEffect } from 'react';
import type { ModalProps } from 'react-native';

const { default: Double } = jest.requireActual('@react-native/jest-preset/jest/mocks/Modal');

export default function Modal(props: ModalProps) {
  const { visible = true } = props;
  const hasCome = useEffectEvent(() => props.onShow?.(null as never));
  const hasLeft = useEffectEvent(() => props.onDismiss?.());
  useLayoutEffect(() => {
    if (!visible) return;
    hasCome();
    return () => hasLeft();
  }, [visible]);
  return <Double {...props} />;
}
