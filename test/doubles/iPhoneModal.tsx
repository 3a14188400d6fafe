/** React Native's Modal as an iPhone has it: in its time, one at a time, and silent about what is lost. */
import { createContext, useContext, useEffectEvent, useLayoutEffect, useRef } from 'react';
import type { ModalProps } from 'react-native';

export const FADE = 300;

interface Presented {
  name: string;
  /** What presents it: the screen, or the dialog that it stands in. */
  by: string;
  hasCome: boolean;
}

export const iPhone = { presented: [] as Presented[], lost: [] as string[] };

const Presenter = createContext('screen');

export default function Modal({ visible, children, ...props }: ModalProps) {
  const by = useContext(Presenter);
  const name = props['aria-label'] ?? '';
  const isMounted = useRef(true);
  const hasCome = useEffectEvent(() => props.onShow?.(null as never));
  const hasLeft = useEffectEvent(() => props.onDismiss?.());
  useLayoutEffect(
    () => () => {
      isMounted.current = false;
    },
    [],
  );
  useLayoutEffect(() => {
    if (!visible) return;
    const { presented, lost } = iPhone;
    const own = { name, by, hasCome: false };
    if (presented.some(other => other.by === by)) lost.push(`${name} is never seen`);
    else presented.push(own);
    setTimeout(() => {
      own.hasCome = true;
      if (isMounted.current) hasCome();
    }, FADE);
    return () => {
      if (!own.hasCome || presented.some(other => other.by === name))
        lost.push(`${name} never leaves`);
      setTimeout(() => {
        presented.splice(presented.indexOf(own), 1);
        if (isMounted.current) hasLeft();
      }, FADE);
    };
  }, [visible, name, by]);
  return visible ? <Presenter value={name}>{children}</Presenter> : null;
}
