/** React Native's own double, which also tells when it has left, as on an iPhone. It takes no time. */
import { useEffectEvent, useLayoutEffect } from 'react';
import type { ModalProps } from 'react-native';

const { default: Double } = jest.requireActual('@react-native/jest-preset/jest/mocks/Modal');

export default function Modal(props: ModalProps) {
  const { visible = true } = props;
  const tell = useEffectEvent(() => props.onDismiss?.());
  useLayoutEffect(() => (visible ? () => tell() : undefined), [visible]);
  return <Double {...props} />;
}
