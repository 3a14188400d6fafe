/** Pulls a list down in a browser, by finger or mouse: React Native Web has an empty frame for it. */
import { type ReactElement, useEffect, useEffectEvent, useRef, useState } from 'react';
import { ActivityIndicator, type RefreshControlProps, View } from 'react-native';
import { listenForPull } from './pull.web';

interface Props extends RefreshControlProps {
  /** The list. One that draws itself has this control at its top instead. */
  children?: ReactElement;
}

/** Pixels that the sign comes down: so far it has to be pulled, and there it turns. */
const REACH = 64;

export default function RefreshControl(props: Props) {
  const { refreshing, onRefresh, enabled = true, style, children } = props;
  const place = useRef<HTMLDivElement>(null);
  const [pulled, setPulled] = useState(0);
  const release = useEffectEvent((distance: number) => {
    setPulled(0);
    if (distance >= REACH && enabled && !refreshing) onRefresh?.();
  });
  useEffect(() => {
    const list = place.current?.previousElementSibling ?? place.current?.parentElement;
    if (list instanceof HTMLElement)
      return listenForPull(list, { onMove: setPulled, onEnd: release });
  }, []);

  const reach = refreshing ? REACH : Math.min(pulled, 1.5 * REACH);
  const sign = (
    <div
      ref={place}
      style={{ position: 'absolute', top: 0, left: 0, right: 0, height: 0, zIndex: 1 }}
    >
      {reach > 0 && (
        <div
          style={{
            ...SIGN,
            opacity: Math.min(1, reach / REACH),
            transform: `translateY(${reach - SIGN.height}px)`,
          }}
        >
          <ActivityIndicator
            accessibilityLabel="刷新"
            animating={refreshing}
            hidesWhenStopped={false}
            color="var(--accent)"
          />
        </div>
      )}
    </div>
  );
  return children ? (
    <View style={style}>
      {children}
      {sign}
    </View>
  ) : (
    sign
  );
}

const SIGN = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  width: 40,
  height: 40,
  margin: '0 auto',
  boxSizing: 'border-box',
  border: '1px solid var(--border)',
  borderRadius: 20,
  background: 'var(--surface)',
  boxShadow: '0 1px 4px rgb(0 0 0 / 0.25)',
  pointerEvents: 'none',
} as const;
